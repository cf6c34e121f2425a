import { AccessibilityInfo } from 'react-native';

/** Has the screen reader say a text that appears on the screen, after what it is saying already. */
export const announce = (text: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
