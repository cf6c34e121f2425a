/*
 * Draws the animated ring of blades and the shaded opening in its middle. One shared value swings
 * between 0 and 1, and both layers derive their movement from it, so they can't drift apart. All
 * offsets and sizes are given for the design size and multiplied by one scale.
 */
import { useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';

import { useColors } from '@/ui/theme';

import { bladeFill, bladePaths } from './blades';

/** The size that the ring is designed in. */
const DESIGN = 266;

/**
 * Slow at both ends, so the movement doesn't jerk where it turns round.
 */
const easing = Easing.inOut(Easing.ease);

/** Breathes in a little faster than out, for as long as the ring is there. */
function useBreath() {
  const breath = useSharedValue(0);
  useEffect(() => {
    // One breath takes 1932 + 2268 = 4200 ms and ends at 0, where it began, so the next one starts
    // without a jump.
    const inAndOut = withSequence(
      withTiming(1, { duration: 1932, easing }),
      withTiming(0, { duration: 2268, easing }),
    );
    breath.set(withRepeat(inAndOut, -1));
    // An endless repeat doesn't stop by itself, so it is cancelled when the ring goes away.
    return () => cancelAnimation(breath);
  }, [breath]);
  return breath;
}

interface ShutterProps {
  size: number;
  /** The week's target. */
  segments: number;
  /** What has been read of it. */
  filled: number;
}

/** The week as a camera's shutter: every reading lights a blade. */
export function Shutter({ size, segments, filled }: ShutterProps) {
  const c = useColors();
  const breath = useBreath();
  const { blades, lit } = bladeFill(segments, filled);
  // At a size of 133 the scale is 0.5: the blades are 120 wide with 6.5 free on either side, which
  // makes 133 again.
  const scale = size / DESIGN;

  // At the height of a breath the blades are turned by 8.5 degrees anticlockwise and shrunk to
  // 95.5 percent.
  const turning = useAnimatedStyle(() => ({
    transform: [
      { rotate: `${-8.5 * breath.get()}deg` },
      { scale: interpolate(breath.get(), [0, 1], [1, 0.955]) },
    ],
  }));
  // The opening shrinks further than the blades, to 93 percent, and its shade gets stronger
  // meanwhile.
  const narrowing = useAnimatedStyle(() => ({
    opacity: interpolate(breath.get(), [0, 1], [0.9, 1]),
    transform: [{ scale: interpolate(breath.get(), [0, 1], [1, 0.93]) }],
  }));
  return (
    <View style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <Animated.View style={[{ position: 'absolute', left: 13 * scale, top: 13 * scale }, turning]}>
        <Svg width={240 * scale} height={240 * scale} viewBox="0 0 240 240">
          {bladePaths(blades).map((path, at) => (
            <Path key={path} d={path} fill={at < lit ? c.accent : c.blade} />
          ))}
        </Svg>
      </Animated.View>
      <Animated.View
        style={[{ position: 'absolute', left: 55 * scale, top: 55 * scale }, narrowing]}
      >
        <Hole size={size - 110 * scale} />
      </Animated.View>
    </View>
  );
}

/** The shade that the blades cast into the opening. */
function Hole({ size }: { size: number }) {
  const { shadow } = useColors();
  // The circle refers to its gradient by id, so each ring needs an id of its own.
  const id = useId();
  // The shade is clear up to 78 percent of the radius and darkens from there to the rim.
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <RadialGradient id={id} cx="50%" cy="54%" r="50%">
          <Stop offset={0.78} stopColor={shadow} stopOpacity={0} />
          <Stop offset={0.92} stopColor={shadow} stopOpacity={0.07} />
          <Stop offset={1} stopColor={shadow} stopOpacity={0.23} />
        </RadialGradient>
      </Defs>
      <Circle cx={50} cy={50} r={50} fill={`url(#${id})`} />
    </Svg>
  );
}
