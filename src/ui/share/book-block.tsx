import { View } from 'react-native';

import { blockTone } from '@/constants/share-colors';
import { LIGHT, wash } from '../theme';

/** Fills a cover's place where covers are hidden, and tells nothing of the book. */
export const ShareBookBlock = ({ id, radius }: { id: string; radius: number }) => (
  <View style={[styles.block, { backgroundColor: blockTone(id), borderRadius: radius }]}>
    <View style={styles.spine} />
  </View>
);

const styles = {
  block: { width: '100%', height: '100%', overflow: 'hidden' },
  spine: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: 0,
    width: 4,
    backgroundColor: wash(LIGHT, 0.12),
  },
} as const;
