import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { css, linear } from 'react-native-reanimated';

import { themedStyles, wash } from '@/ui/theme';

const SWELL_MS = 90;
const SETTLE_MS = 200;
const GLIDE_MS = 400;

/** Goes a little too far and comes back, as something light on a spring does. */
function springAt(seconds: number): number {
  const [decay, turn] = [15.35, 13.83];
  const swing = Math.cos(turn * seconds) + (decay / turn) * Math.sin(turn * seconds);
  return 1 - Math.exp(-decay * seconds) * swing;
}
const STEPS = 24;
const SPRING = linear(
  ...Array.from({ length: STEPS + 1 }, (_, at) =>
    at === STEPS ? 1 : springAt((at / STEPS) * (GLIDE_MS / 1000)),
  ),
);

const swell = {
  animationName: css.keyframes({
    '0%': { transform: [{ scale: 1 }] },
    [`${(100 * SWELL_MS) / (SWELL_MS + SETTLE_MS)}%`]: { transform: [{ scale: 1.12 }] },
    '100%': { transform: [{ scale: 1 }] },
  }),
  animationDuration: SWELL_MS + SETTLE_MS,
  animationTimingFunction: 'ease-out' as const,
};

interface IndicatorProps {
  tab: string;
  /** `left` and `width` are `NaN` until the tabs are measured. */
  left: number;
  width: number;
  inset: number;
  radius: number;
}

/** The pill behind the tab in front: it swells, glides over and settles. */
export function Indicator({ tab, left, width, inset, radius }: IndicatorProps) {
  const s = useStyles();
  const isMeasured = left + width > 0;
  const [placed, setPlaced] = useState({ tab: '', left: NaN, glides: false });
  // The pill only glides to another tab. When the tabs are measured again, it jumps.
  if (isMeasured && (placed.tab !== tab || placed.left !== left))
    setPlaced({ tab, left, glides: placed.tab !== '' && placed.tab !== tab });
  if (!isMeasured) return null;
  const glide = {
    transform: [{ translateX: left }],
    transitionProperty: 'transform' as const,
    transitionDuration: placed.glides ? GLIDE_MS : 0,
    transitionDelay: placed.glides ? SWELL_MS : 0,
    transitionTimingFunction: SPRING,
  };
  return (
    <Animated.View style={[s.place, { width, top: inset, bottom: inset }, glide]}>
      <Animated.View
        key={placed.tab}
        style={[s.pill, { borderRadius: radius }, placed.glides && swell]}
      />
    </Animated.View>
  );
}

const useStyles = themedStyles((c, _, scheme) => ({
  place: { position: 'absolute', left: 0 },
  pill: { ...StyleSheet.absoluteFill, backgroundColor: wash(c, scheme === 'dark' ? 0.1 : 0.07) },
}));
