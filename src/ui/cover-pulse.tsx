import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

import { breath } from './breath';
import { useColors, wash } from './theme';

const BEAT_MS = 700;
const beat = breath(0, 1, BEAT_MS);

/** Stands for a cover that is still loading. Several of them pulse in step. */
export function CoverPulse() {
  const c = useColors();
  const moves = !useReducedMotion();
  const [animationDelay] = useState(() => -(Date.now() % (2 * BEAT_MS)));
  return (
    <Animated.View
      style={[
        StyleSheet.absoluteFill,
        { backgroundColor: wash(c, 0.06) },
        moves && beat,
        { animationDelay },
      ]}
    />
  );
}
