import { type ReactNode } from 'react';
import { Pressable, type PressableProps, View } from 'react-native';

interface MaybeButtonProps extends PressableProps {
  children: ReactNode;
}

/**
 * A button, or a plain view if a press would do nothing. Screen readers would otherwise speak of a
 * disabled button.
 */
export function MaybeButton({ children, ...button }: MaybeButtonProps) {
  const { onPress, onLongPress, style } = button;
  if (!onPress && !onLongPress) {
    return (
      <View style={typeof style === 'function' ? style({ pressed: false, hovered: false }) : style}>
        {children}
      </View>
    );
  }
  return (
    <Pressable accessibilityRole="button" {...button}>
      {children}
    </Pressable>
  );
}
