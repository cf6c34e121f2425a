/*
 * Dismisses the keyboard only while its height is above zero.
 */
import { Keyboard } from 'react-native';

import { keyboardHeight } from '@/platform/keyboard';

export const dismissKeyboard = (): void => {
  if (keyboardHeight() > 0) Keyboard.dismiss();
};
