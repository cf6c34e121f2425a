import { type ReactNode } from 'react';
import { Pressable, type PressableProps, View } from 'react-native';

interface MaybeButtonProps extends PressableProps {
  children: ReactNode;
}

/** What leads nowhere is plain text to a screen reader, not a button that is disabled. */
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
