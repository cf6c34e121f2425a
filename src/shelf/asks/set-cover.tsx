/*
 * Draws a small picture of a set: two plain cards behind one cover thumbnail.
 */
import { View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { COVER_ASPECT, themedStyles } from '@/ui/theme';

const WIDTH = 40;
const STEP = 4;

/** The cover of a set, with more of its books behind it. */
export function SetCover({ uri, title }: { uri: string | null; title: string }) {
  const s = useStyles();
  return (
    <View style={s.stack}>
      <View style={[s.card, s.last]} />
      <View style={[s.card, s.middle]} />
      <CoverThumb uri={uri} title={title} width={WIDTH} radius={5} />
    </View>
  );
}

const HEIGHT = WIDTH / COVER_ASPECT;

/**
 * The cards behind are placed absolutely, so only the cover takes up room. Each one further back
 * shifts right by STEP and loses 3 more at top and bottom, so the stack must be 40 + 2 * 4 = 48
 * wide.
 */
const useStyles = themedStyles((c) => ({
  stack: { width: WIDTH + 2 * STEP, height: HEIGHT },
  card: {
    position: 'absolute',
    width: WIDTH,
    borderRadius: 5,
    borderWidth: 1,
    borderColor: c.surface,
    backgroundColor: c.coverPlaceholder,
  },
  middle: { left: STEP, top: 3, height: HEIGHT - 6 },
  last: { left: 2 * STEP, top: 6, height: HEIGHT - 12, opacity: 0.6 },
}));
