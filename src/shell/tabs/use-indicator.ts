import { useEffect, useRef } from 'react';
import { type LayoutRectangle } from 'react-native';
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
const SPRING = { stiffness: 342, damping: 27 };

/** The pill behind the tab in front: it swells, glides over and settles. */
export function useIndicator(tab: string, box: LayoutRectangle | undefined) {
  const x = useSharedValue(0);
  const width = useSharedValue(0);
  const scale = useSharedValue(1);
  const placedAt = useRef<string>(undefined);

  useEffect(() => {
    if (!box) return;
    const glides = placedAt.current !== undefined && placedAt.current !== tab;
    placedAt.current = tab;
    width.set(box.width);
    if (!glides) {
      x.set(box.x);
      return;
    }
    cancelAnimation(scale);
    scale.set(withSequence(withTiming(1.12, GROW), withTiming(1, SHRINK)));
    x.set(withDelay(GROW.duration, withSpring(box.x, SPRING)));
  }, [tab, box, x, width, scale]);

  return useAnimatedStyle(() => ({
    width: width.get(),
    opacity: width.get() > 0 ? 1 : 0,
    transform: [{ translateX: x.get() }, { scale: scale.get() }],
  }));
}
