/*
 * Wraps content in a view whose opacity follows `hidden`. The content stays mounted while it is
 * unseen, so its state and layout are kept.
 */
import { type ReactNode, useEffect } from 'react';
import { type StyleProp, type ViewStyle } from 'react-native';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { TouchThrough } from '@/ui/touch-through';

interface FadingProps {
  hidden: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Fades its content out while the keyboard needs the room, and in again after that. */
export function Fading({ hidden, style, children }: FadingProps) {
  // Starting at the final value keeps content that is hidden from the outset from flashing up. The
  // effect animates later changes.
  const opacity = useSharedValue(hidden ? 0 : 1);
  useEffect(() => {
    opacity.set(withTiming(hidden ? 0 : 1, { duration: hidden ? 120 : 200 }));
  }, [hidden, opacity]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <TouchThrough off={hidden} style={[style, fade]}>
      {children}
    </TouchThrough>
  );
}
