import { useIsFocused } from 'expo-router';
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { css, useReducedMotion } from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';

import { useColors } from '@/ui/theme';

import { type Pane, usePanePosition } from '../pane/use-pane';
import { bladeFill, bladePaths } from './blades';

/** The size that the ring is designed in. */
const DESIGN = 266;

/** An endless animation that breathes in a little faster than out. */
const breath = (out: object, into: object) => ({
  animationName: css.keyframes({ '0%': out, '46%': into, '100%': out }),
  animationDuration: 4200,
  animationIterationCount: 'infinite' as const,
  animationTimingFunction: 'ease-in-out' as const,
});

const turning = breath(
  { transform: [{ rotate: '0deg' }, { scale: 1 }] },
  { transform: [{ rotate: '-8.5deg' }, { scale: 0.955 }] },
);
const narrowing = breath(
  { opacity: 0.9, transform: [{ scale: 1 }] },
  { opacity: 1, transform: [{ scale: 0.93 }] },
);

interface ShutterProps {
  size: number;
  /** While it is raised, the books cover the shutter. */
  pane: Pane;
  /** The week's target. */
  segments: number;
  /** How much of the target has been read. */
  filled: number;
}

/** The week as a camera's shutter, whose blades light up as the week's target comes closer. */
export function Shutter({ size, pane, segments, filled }: ShutterProps) {
  const c = useColors();
  const { blades, lit } = bladeFill(segments, filled);
  const moves = !useReducedMotion();
  const isDown = usePanePosition(pane) === 0;
  const animationPlayState = useIsFocused() && isDown ? 'running' : 'paused';
  const scale = size / DESIGN;

  return (
    <View style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <Animated.View
        style={[
          { position: 'absolute', left: 13 * scale, top: 13 * scale },
          moves && { ...turning, animationPlayState },
        ]}
      >
        <Svg width={240 * scale} height={240 * scale} viewBox="0 0 240 240">
          {bladePaths(blades).map((path, at) => (
            <Path key={path} d={path} fill={at < lit ? c.accent : c.blade} />
          ))}
        </Svg>
      </Animated.View>
      <Animated.View
        style={[
          { position: 'absolute', left: 55 * scale, top: 55 * scale },
          moves && { ...narrowing, animationPlayState },
        ]}
      >
        <Hole size={size - 110 * scale} />
      </Animated.View>
    </View>
  );
}

/** The shade that the blades cast into the opening. */
function Hole({ size }: { size: number }) {
  const { shadow } = useColors();
  const id = useId();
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
