import { useFocusEffect, useNavigation, useRoute } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, { css, cubicBezier } from 'react-native-reanimated';

import { ownLayer } from '@/platform/own-layer';

const FAINT = 0.35;
/** By then its tab has slid away. */
const GONE_MS = 300;
/** Two in turn, and not quite the same: one that stays the same doesn't start again. */
const FADES = [FAINT, FAINT + 0.001].map((opacity) => ({
  animationName: css.keyframes({ from: { opacity }, to: { opacity: 1 } }),
  animationDuration: 220,
  animationTimingFunction: cubicBezier(1 / 3, 2 / 3, 2 / 3, 1),
}));

interface FocusFadeInProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Fades in again when it changes. */
  fadeKey?: unknown;
}

/** Comes in softly when its tab is chosen; back from a page above, all stands as it was left. */
export function FocusFadeIn({ children, style, fadeKey }: FocusFadeInProps) {
  const navigation = useNavigation();
  const { key } = useRoute();
  /** None while nobody looks: it then waits as faint as it will come in. */
  const [fading, setFading] = useState<0 | 1 | null>(null);
  const skipsNext = useRef(false);
  const [fade] = useState(() => () => setFading((before) => (before === 0 ? 1 : 0)));
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);

  const [onFocus] = useState(() => () => {
    clearTimeout(resting.current);
    if (!skipsNext.current) fade();
    skipsNext.current = false;
    return () => {
      const state = navigation.getState();
      const at = state?.routes.findIndex((route) => route.key === key) ?? -1;
      if (!state || at < 0) return;
      const { index = 0, type } = state;
      skipsNext.current = type === 'tab' ? index === at : index > at;
      if (!skipsNext.current) resting.current = setTimeout(() => setFading(null), GONE_MS);
    };
  });
  useFocusEffect(onFocus);

  const before = useRef(fadeKey);
  useEffect(() => {
    if (before.current !== fadeKey) fade();
    before.current = fadeKey;
  }, [fadeKey, fade]);

  const shown = fading === null ? { opacity: FAINT } : FADES[fading];
  return <Animated.View style={[{ flex: 1 }, style, ownLayer, shown]}>{children}</Animated.View>;
}
