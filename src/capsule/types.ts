export type NoticeTone = 'info' | 'success' | 'error';

/** The glyphs a capsule can carry. */
export type CapsuleGlyphName =
  | 'close'
  | 'inbox'
  | 'auto'
  | 'notice-success'
  | 'notice-error'
  | 'notice-info'
  | 'scan'
  | 'inventory'
  | 'refresh'
  | 'plus'
  | 'camera'
  | 'check'
  | 'back'
  | 'book'
  | 'next'
  | 'share'
  | 'cart'
  | 'down'
  | 'up'
  | 'hourglass'
  | 'timer'
  | 'star'
  | 'follow'
  | 'playlist'
  | 'swap'
  | 'tune'
  | 'remove'
  | 'newsstand'
  | 'logout'
  | 'save'
  | 'set'
  | 'wechat';

/** The icons of a segment at the capsule's side. */
export type SegIconName = 'busy' | 'refresh' | 'edit' | 'plus' | 'delete' | 'confirm' | 'close';

/** What the focused screen offers to do. */
export interface PageAction {
  /** Names the screen instance that set it. */
  key: string;
  label: string;
  icon?: CapsuleGlyphName;
  busy?: boolean;
  busyLabel?: string;
  tone?: 'dark' | 'light' | 'accent';
  dismiss?: { label: string; icon?: SegIconName; onPress: () => void } | null;
  /** How far the capsule stands above its usual place. */
  lift?: number;
  /** Keeps the capsule even while a task waits for confirmation. */
  urgent?: boolean;
  /** Drawn faint, taps ignored. */
  dim?: boolean;
  onPress: () => void;
}

/** Background work that runs, or waits for the user. */
export interface CapsuleTask {
  id: string;
  kind: 'busy' | 'confirm';
  /** Only listed in the inbox, never drawn in the capsule. */
  quiet?: boolean;
  title: string;
  detail: string;
  covers?: string[];
  actionLabel?: string;
  onAction?: (() => void) | null;
}

export interface Notice {
  id: number;
  title: string;
  detail: string | null;
  tone: NoticeTone;
  route: string | null;
  /**
   * The notice's place among those that are shown in a row, and how many they are. Both are 0 when
   * no other one waits.
   */
  index: number;
  total: number;
}

export interface InboxEntry {
  id: string;
  at: number;
  title: string;
  detail: string | null;
  tone: NoticeTone;
  route: string | null;
  retry: { kind: 'page-evidence'; bookId: string } | null;
  /** What the entry is about, to find or drop it again. */
  ref: string | null;
  /** The label of the entry's link. */
  action: string | null;
}

/** A bulletin listed above the feed. */
export interface InboxPin {
  id: string;
  title: string;
  detail: string | null;
  route: string | null;
  action: string | null;
  endsAt: number | null;
}

export interface CapsuleState {
  action: PageAction | null;
  tasks: readonly CapsuleTask[];
  notice: Notice | null;
  unseen: number;
  inbox: readonly InboxEntry[];
  pins: readonly InboxPin[];
}
