import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  makeMutable,
  useAnimatedStyle,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import { useColors, wash } from './theme';

/** One value for all covers: they pulse in step, however many load. */
const pulse = makeMutable(0);
let mounted = 0;

function join(): () => void {
  mounted += 1;
  if (mounted === 1) {
    const beat = withTiming(1, { duration: 700, easing: Easing.inOut(Easing.quad) });
    pulse.set(withRepeat(beat, -1, true));
  }
  return () => {
    mounted -= 1;
    if (mounted > 0) return;
    cancelAnimation(pulse);
    pulse.set(0);
  };
}

export function CoverPulse() {
  const c = useColors();
  useEffect(join, []);
  const style = useAnimatedStyle(() => ({ opacity: pulse.get() }));
  return (
    <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: wash(c, 0.06) }, style]} />
  );
}
