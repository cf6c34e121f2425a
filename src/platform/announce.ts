import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say what somebody else sees. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);
