import { useFocusEffect, useNavigation, useRoute } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, { css, cubicBezier } from 'react-native-reanimated';

import { ownLayer } from '@/platform/browser-styles';

const FAINT = 0.35;
/** After this time, a tab that was left has slid out of sight. */
const GONE_MS = 300;
/**
 * Two animations that take turns. They differ a little, because one that stays the same doesn't
 * start again.
 */
const FADES = [FAINT, FAINT + 0.001].map((opacity) => ({
  animationName: css.keyframes({ from: { opacity }, to: { opacity: 1 } }),
  animationDuration: 220,
  animationTimingFunction: cubicBezier(1 / 3, 2 / 3, 2 / 3, 1),
}));

interface FocusFadeInProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** When this changes, the content fades in again. */
  fadeKey?: unknown;
}

/**
 * Fades its content in when the user opens its page or changes to its tab, but not when they come
 * back from a page that lay over it.
 */
export function FocusFadeIn({ children, style, fadeKey }: FocusFadeInProps) {
  const navigation = useNavigation();
  const { key } = useRoute();
  /**
   * Null while another tab is in front. The content is then as faint as it will be when it begins
   * to fade in.
   */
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
