import { useEffect } from 'react';
import {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

/** Grows fainter and clearer for as long as something loads. */
export function useBreath(from: number, to: number, duration: number) {
  const opacity = useSharedValue(from);
  useEffect(() => {
    opacity.set(withRepeat(withTiming(to, { duration }), -1, true));
    return () => cancelAnimation(opacity);
  }, [opacity, to, duration]);
  return useAnimatedStyle(() => ({ opacity: opacity.get() }));
}
