import { type ReactNode, type RefObject } from 'react';

import { type CapsuleGlyphName } from '@/capsule';

import { type Dismiss } from '../capsule';

/** What the sheet is there to do; it stands in the sheet's own capsule. */
export interface SheetAction {
  label: string;
  icon?: CapsuleGlyphName | null;
  onPress: () => void;
  disabled?: boolean;
  busy?: boolean;
  /** Short, such as a count. */
  badge?: string | null;
  badgeMuted?: boolean;
}

/** A link below the body, or, of the kind "dismiss", a way out in the capsule. */
interface SheetSecondary {
  label: string;
  onPress: () => void;
  kind?: 'dismiss' | 'text';
  tone?: 'danger';
}

export type SheetDismiss = Dismiss;

export interface SheetScrollHandle {
  scrollBy: (dy: number) => void;
  setScrollEnabled: (enabled: boolean) => void;
}

export interface BottomSheetProps {
  visible: boolean;
  /** The user wants to close the sheet. The caller does it by setting `visible` to false. */
  onClose: () => void;
  /** The sheet is gone: the moment for the next sheet, or for leaving the page. */
  onClosed?: () => void;
  children: ReactNode;
  /** For photos and scanning. */
  dark?: boolean;
  avoidKeyboard?: boolean;
  /** A field has the focus from the start. */
  takesFocus?: boolean;
  action?: SheetAction | null;
  secondary?: SheetSecondary | null;
  /** The segment beside the action. */
  dismiss?: SheetDismiss | null;
  /** A cancel segment, when there is no `dismiss`. */
  closeX?: boolean;
  /** A layer of the page instead of one over the whole app. */
  inline?: boolean;
  /** The body scrolls. The next four are only for such a sheet. */
  scroll?: boolean;
  /** As tall as it can be. The content is mounted anew when this changes. */
  fill?: boolean;
  /** Stands still above the body. */
  header?: ReactNode;
  onScrollY?: (y: number, userDriven: boolean) => void;
  scrollHandle?: RefObject<SheetScrollHandle | null>;
  /** Lies over the sheet; the capsule stays reachable. */
  overlay?: ReactNode;
  /** Makes an inline sheet count as an overlay. Sheets that aren't inline always do. */
  overlayLock?: boolean;
  /** The sheet stays, but leaves the capsule and the back button to whatever lies above it. */
  suspended?: boolean;
  suspendBack?: boolean;
  /** Called by a swipe to the right, which otherwise closes the sheet. */
  onSwipeBack?: () => void;
}
