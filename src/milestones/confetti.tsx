/*
 * Lets a number of small coloured pieces fall once from above the screen to below it. The outer
 * component decides whether and how many are drawn, while a piece draws its own random values when
 * it mounts and animates itself with them. Nothing restarts a piece that has landed, so another
 * fall takes new pieces, which come from a change in their keys.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';

import { LIGHT } from '@/ui/theme';

const COLOURS = [LIGHT.accent, '#FFD166', '#EF476F', '#06D6A0', '#5AA9E6', '#F78C6B'];
/**
 * How far outside the screen a piece starts and ends. With a height of 800 it travels 880, from
 * -40 to 840, so even the largest piece, just under 14 high, is out of sight at both ends.
 */
const ABOVE = 40;

interface ConfettiProps {
  visible: boolean;
  count?: number;
  /** A new value lets the confetti fall again. */
  runKey?: number;
}

/** Falls over the whole screen, and lets touches through. */
export function Confetti({ visible, count = 42, runKey = 0 }: ConfettiProps) {
  // The width is part of the key of a piece, so turning the device throws new pieces across the
  // new width.
  const { width } = useWindowDimensions();
  if (!visible) return null;
  return (
    <View style={styles.sky}>
      {Array.from({ length: count }, (_, at) => (
        <Piece key={`${runKey}:${width}:${at}`} />
      ))}
    </View>
  );
}

const upTo = (most: number) => Math.random() * most;

/** How one piece looks and falls. */
const thrown = (screenWidth: number) => ({
  left: upTo(screenWidth),
  size: 6 + upTo(8),
  round: Math.random() < 0.35,
  color: COLOURS[Math.floor(upTo(COLOURS.length))],
  delay: upTo(500),
  duration: 2000 + upTo(1400),
  drift: upTo(140) - 70,
  turns: 1 + upTo(4),
});

function Piece() {
  const { width, height } = useWindowDimensions();
  // The initialiser runs once per mount. Throwing during render instead would make the piece jump
  // to another place and colour on each render.
  const [{ left, size, round, color, delay, duration, drift, turns }] = useState(() =>
    thrown(width),
  );
  const fall = useSharedValue(0);
  useEffect(
    () => fall.set(withDelay(delay, withTiming(1, { duration, easing: Easing.linear }))),
    [fall, delay, duration],
  );
  const style = useAnimatedStyle(() => {
    const at = fall.get();
    // Swings to both sides with less and less reach: a drift of 50 gives 0, 50, -35, 25 and 0.
    const sway = [0, drift, -0.7 * drift, 0.5 * drift, 0];
    return {
      opacity: interpolate(at, [0, 0.1, 0.85, 1], [0, 1, 1, 0]),
      transform: [
        { translateY: at * (height + 2 * ABOVE) },
        { translateX: interpolate(at, [0, 0.25, 0.5, 0.75, 1], sway) },
        { rotate: `${Math.round(at * turns * 360)}deg` },
      ],
    };
  });
  const shape = { width: round ? size : size * 0.6, height: size, borderRadius: round ? 99 : 2 };
  return <Animated.View style={[styles.piece, shape, { left, backgroundColor: color }, style]} />;
}

const styles = StyleSheet.create({
  sky: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  piece: { position: 'absolute', top: -ABOVE },
});
