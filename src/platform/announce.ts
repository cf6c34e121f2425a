import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say what somebody else sees, after what it is saying already. */
export const announce = (text: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
