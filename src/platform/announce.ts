import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say a text that others can see, after what it is saying already. */
export const announce = (text: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
