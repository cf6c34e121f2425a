/*
 * Computes the animated style of the indicator from the tab in front and its measured place. An
 * effect writes the targets into shared values, and the style reads them.
 */
import { useEffect, useRef } from 'react';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';

const GROW = { duration: 90, easing: Easing.out(Easing.quad) };
const SHRINK = { duration: 200, easing: Easing.out(Easing.quad) };
/**
 * The damping ratio is 30.7 / (2 * √427) ≈ 0.74. Below 1, the pill overshoots before it rests.
 */
const SPRING = { stiffness: 427, damping: 30.7, mass: 1 };

/**
 * The pill behind the tab in front: it swells, glides over and settles. `left` and `itemWidth` are no
 * numbers until the tabs are measured.
 */
export function useIndicator(tab: string, left: number, itemWidth: number) {
  const x = useSharedValue(0);
  const width = useSharedValue(0);
  const scale = useSharedValue(1);
  const placedAt = useRef<string>(undefined);

  useEffect(() => {
    // Any sum with `NaN` fails this test, so the pill stays invisible at width 0.
    if (!(left + itemWidth > 0)) return;
    const glides = placedAt.current !== undefined && placedAt.current !== tab;
    placedAt.current = tab;
    width.set(itemWidth);
    if (!glides) {
      x.set(left);
      return;
    }
    cancelAnimation(scale);
    scale.set(withSequence(withTiming(1.12, GROW), withTiming(1, SHRINK)));
    // The glide waits 90 ms, until the pill has swollen to its full 1.12.
    x.set(withDelay(GROW.duration, withSpring(left, SPRING)));
  }, [tab, left, itemWidth, x, width, scale]);

  return useAnimatedStyle(() => ({
    width: width.get(),
    opacity: width.get() > 0 ? 1 : 0,
    transform: [{ translateX: x.get() }, { scale: scale.get() }],
  }));
}
