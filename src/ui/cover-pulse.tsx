import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';

import { useColors, wash } from './theme';
import { useBreath } from './use-breath';

const BEAT_MS = 700;

/** However many covers load, they pulse in step. */
export function CoverPulse() {
  const c = useColors();
  const beat = useBreath(0, 1, BEAT_MS);
  const [animationDelay] = useState(() => -(Date.now() % (2 * BEAT_MS)));
  return (
    <Animated.View
      style={[
        StyleSheet.absoluteFill,
        { backgroundColor: wash(c, 0.06) },
        beat,
        { animationDelay },
      ]}
    />
  );
}
