import { useFocusEffect, useNavigation, useRoute } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, { css, cubicBezier } from 'react-native-reanimated';

import { ownLayer } from '@/platform/own-layer';

const FAINT = 0.35;
/** An animation starts again only under another name. */
const FADES = [1, 2].map(() => ({
  animationName: css.keyframes({ from: { opacity: FAINT }, to: { opacity: 1 } }),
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
  const [count, setCount] = useState(0);
  const skipsNext = useRef(false);
  const [fade] = useState(() => () => setCount((before) => before + 1));

  const [onFocus] = useState(() => () => {
    if (!skipsNext.current) fade();
    skipsNext.current = false;
    return () => {
      const state = navigation.getState();
      const at = state?.routes.findIndex((route) => route.key === key) ?? -1;
      if (!state || at < 0) return;
      const { index = 0, type } = state;
      skipsNext.current = type === 'tab' ? index === at : index > at;
    };
  });
  useFocusEffect(onFocus);

  const before = useRef(fadeKey);
  useEffect(() => {
    if (before.current !== fadeKey) fade();
    before.current = fadeKey;
  }, [fadeKey, fade]);

  const shown = count > 0 ? FADES[count % 2] : { opacity: FAINT };
  return <Animated.View style={[{ flex: 1 }, style, ownLayer, shown]}>{children}</Animated.View>;
}
