/*
 * Plays one rising animation when the bubble is mounted. A shared value runs from 0 to 1, and the
 * animated style derives opacity, height and scale from it, so the three stay in step without
 * further renders. A new `title` or `dx` does not start it again; that takes a new mount.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Eased out, so progress runs ahead of time: after half of it, 675 ms, it is already 0.875, with
 * the bubble 105 up and its opacity near 0.36.
 */
const RISE = { duration: 1350, easing: Easing.out(Easing.cubic) };

interface PopBubbleProps {
  /** Sideways from the middle. */
  dx: number;
  /**
   * Null or empty leaves just the general text.
   */
  title: string | null;
}

/** A bubble that rises once, for a book that has just come onto the shelf. */
export function PopBubble({ dx, title }: PopBubbleProps) {
  const { scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  const progress = useSharedValue(0);
  useEffect(() => progress.set(withTiming(1, RISE)), [progress]);
  // The scale overshoots to 1.12 at 0.12, then settles to 1.
  const rising = useAnimatedStyle(() => {
    const p = progress.get();
    return {
      opacity: interpolate(p, [0, 0.1, 0.65, 1], [0, 1, 1, 0]),
      transform: [
        { translateX: dx },
        { translateY: -120 * p },
        { scale: interpolate(p, [0, 0.12, 1], [0.4, 1.12, 1]) },
      ],
    };
  });
  return (
    <View style={s.layer}>
      <Animated.View style={[s.bubble, rising]}>
        <IconCheck size={15} strokeWidth={3} color={c.onAccent} />
        <Text numberOfLines={1} style={s.text}>
          {title ? `${t.shelved} · ${title}` : t.shelved}
        </Text>
      </Animated.View>
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', pointerEvents: 'none' },
  bubble: {
    maxWidth: 250,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 16,
    paddingVertical: 9,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
    ...shadows.accentBtn,
  },
  text: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.onAccent,
  },
}));
