import { useFocusEffect, useNavigation, useRoute } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

const FAINT = 0.35;
const FADE = { duration: 220, easing: Easing.out(Easing.quad) };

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
  const opacity = useSharedValue(FAINT);
  const skipsNext = useRef(false);
  const [fade] = useState(() => () => {
    opacity.set(FAINT);
    opacity.set(withTiming(1, FADE));
  });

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

  const fadeStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[{ flex: 1 }, style, fadeStyle]}>{children}</Animated.View>;
}
