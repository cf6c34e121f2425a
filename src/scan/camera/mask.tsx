/*
 * Lays a black gradient across the full width of its parent, at the top or the foot, and lets
 * touches through to what lies below.
 */
import { View } from 'react-native';

import { Gradient } from '@/ui/gradient';
import { themedStyles } from '@/ui/theme';

interface MaskProps {
  height: number;
  foot?: boolean;
}

/** Keeps what is written over the camera's picture readable. */
export function Mask({ height, foot = false }: MaskProps) {
  const s = useStyles();
  // The two lists mirror each other: 0.3 from one end is 0.7 from the other, so both fade out over
  // the last 0.3.
  const stops = foot
    ? [
        { at: 0, opacity: 0 },
        { at: 0.3, opacity: 0.5 },
        { at: 1, opacity: 0.6 },
      ]
    : [
        { at: 0, opacity: 0.6 },
        { at: 0.7, opacity: 0.5 },
        { at: 1, opacity: 0 },
      ];
  return (
    <View style={[s.mask, foot ? s.atFoot : s.atTop, { height }]}>
      <Gradient color="#000000" stops={stops} />
    </View>
  );
}

const useStyles = themedStyles(() => ({
  mask: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  atTop: { top: 0 },
  atFoot: { bottom: 0 },
}));
