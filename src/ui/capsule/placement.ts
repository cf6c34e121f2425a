import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { CapsuleGap, CapsuleHeight, NavBarBottomGap, NavBarHeight } from '@/constants/metrics';

/** What a screen with a floating capsule leaves free below its content. */
export const FloatingCapsuleInset = CapsuleHeight + 14 + 14;

export const KEYBOARD_GAP = 12;

/** From the screen's bottom edge to a capsule that nothing lifts. */
export const capsuleBaseBottom = (inset: number) => Math.max(inset, 12) + 14;

/** The lift that puts the capsule above the tab bar. */
export const capsuleTabLift = (inset: number) =>
  Math.max(inset, 8) + NavBarBottomGap - 8 + NavBarHeight + CapsuleGap - capsuleBaseBottom(inset);

export const useCapsuleBaseBottom = () => capsuleBaseBottom(useSafeAreaInsets().bottom);
export const useCapsuleTabLift = () => capsuleTabLift(useSafeAreaInsets().bottom);
