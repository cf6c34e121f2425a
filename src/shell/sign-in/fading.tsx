import { type ReactNode, useEffect } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

interface FadingProps {
  hidden: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Makes way for the keyboard, and comes back after it. */
export function Fading({ hidden, style, children }: FadingProps) {
  const opacity = useSharedValue(hidden ? 0 : 1);
  useEffect(() => {
    opacity.set(withTiming(hidden ? 0 : 1, { duration: hidden ? 120 : 200 }));
  }, [hidden, opacity]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View style={[style, { pointerEvents: hidden ? 'none' : 'box-none' }, fade]}>
      {children}
    </Animated.View>
  );
}
