import { View } from 'react-native';

import { LIGHT, WHITE } from '@/constants/palette';

import { Text } from '../text';
import { Font, themedStyles, useColors } from '../theme';

export const SEG_BADGE_TOP = -7;
export const SEG_BADGE_RIGHT = -6;

/** A number inside a pill, 99 at most. */
export function CapsuleBadge({ count }: { count: number }) {
  const s = useStyles();
  return (
    <View style={s.inPill}>
      <Text style={s.inPillText}>{Math.min(99, Math.max(1, count))}</Text>
    </View>
  );
}

interface SegBadgeProps {
  text: string;
  /** The colour of the badge's edge: the same as that of whatever lies behind the capsule. */
  ring?: string;
  floating?: boolean;
  muted?: boolean;
}

/** A badge on the corner of a pill, or of the segment at its side. */
export function SegBadge({ text, ring, floating = true, muted = false }: SegBadgeProps) {
  const s = useStyles();
  const { ground } = useColors();
  return (
    <View
      style={[
        s.onSegment,
        { borderColor: ring ?? ground },
        floating && s.floating,
        muted && s.muted,
      ]}
    >
      <Text style={s.onSegmentText} numberOfLines={1}>
        {text}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  inPill: {
    height: 20,
    minWidth: 20,
    paddingHorizontal: 6,
    borderRadius: 10,
    backgroundColor: c.accent,
    alignItems: 'center',
    justifyContent: 'center',
  },
  inPillText: { fontFamily: Font.bold, fontSize: 11, lineHeight: 14, color: c.onAccent },
  onSegment: {
    height: 24,
    minWidth: 24,
    paddingHorizontal: 5,
    borderRadius: 12,
    borderWidth: 2,
    backgroundColor: LIGHT.danger,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  floating: { position: 'absolute', top: SEG_BADGE_TOP, right: SEG_BADGE_RIGHT },
  muted: { backgroundColor: LIGHT.ink3 },
  onSegmentText: { fontFamily: Font.bold, fontSize: 11, lineHeight: 14, color: WHITE },
}));
