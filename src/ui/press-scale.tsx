/*
 * Wraps its children in a button whose scale lives in a shared value: pressing in springs it to
 * 0.96, letting go springs it back to 1.
 */
import { type ReactNode } from 'react';
import { Pressable, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

const DOWN = { stiffness: 937, damping: 57.1, mass: 1 };
/**
 * Critical damping would be about 45 here, so 30 swings slightly past 1 before resting. `DOWN` is
 * close to its own, about 61.
 */
const UP = { stiffness: 512, damping: 30, mass: 1 };

interface PressScaleProps {
  onPress?: () => void;
  children: ReactNode;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
}

/** A button that shrinks a little under the finger. */
export function PressScale({
  onPress,
  children,
  disabled,
  style,
  accessibilityLabel,
}: PressScaleProps) {
  const scale = useSharedValue(1);
  // Applied after `style`, so a transform from the caller is replaced.
  const pressStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      onPress={onPress}
      onPressIn={() => scale.set(withSpring(0.96, DOWN))}
      onPressOut={() => scale.set(withSpring(1, UP))}
    >
      <Animated.View style={[style, pressStyle]}>{children}</Animated.View>
    </Pressable>
  );
}
