import { type ReactNode } from 'react';
import { Pressable } from 'react-native';

import { themedStyles } from './theme';

/** The width of the area that takes touches, whatever the button's size. */
const REACH = 56;

interface RoundButtonProps {
  label: string;
  size?: number;
  onPress: () => void;
  children: ReactNode;
}

/** A round button for the head of a page, around its icon. */
export const RoundButton = ({ label, size = 40, onPress, children }: RoundButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={(REACH - size) / 2}
    onPress={onPress}
    style={[useStyles().button, { width: size, height: size }]}
  >
    {children}
  </Pressable>
);

const useStyles = themedStyles((c, shadows) => ({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: c.surface,
    ...shadows.card,
  },
}));
