import { type GestureResponderEvent } from 'react-native';

import { type CapsuleState, dismissNotice, resolve, yieldNotices } from '@/capsule';

import { SECOND_TAP_MS } from '../second-tap';

/** Where a tap may lead, which only the shell knows. */
export interface Ways {
  openInbox: () => void;
  openRoute: (route: string) => void;
}

type Tap = Pick<GestureResponderEvent, 'timeStamp'>;

const NONE = { label: '', at: -Infinity };
let last = NONE;

/** The capsule stays in place: the second of two quick taps may meet what the first has brought. */
export function isForFormer(label: string, at: number): boolean {
  const isQuick = at - last.at < SECOND_TAP_MS;
  last = { label: isQuick ? last.label : label, at };
  return label !== last.label;
}

/** Whoever taps a notice away may press at once what it has covered. */
export function tapNoticeAway(): void {
  last = NONE;
  dismissNotice();
}

/** A tap on the main pill: to what the notice tells of, what the page offers, or else the inbox. */
export function tapMain(
  state: CapsuleState,
  path: string,
  { openInbox, openRoute }: Ways,
  { timeStamp }: Tap,
): void {
  const { mode, notice, action } = resolve(state);
  if (isForFormer(notice?.title ?? action?.label ?? mode, timeStamp)) return;
  const route = notice?.route;
  if (route && plainRoute(route) !== plainRoute(path)) openRoute(route);
  else if (notice || mode !== 'action' || !action) openInbox();
  else if (!action.busy && !action.dim) action.onPress();
}

/** A tap on the segment at its side. */
export function tapAside({ notice, action }: CapsuleState, { timeStamp }: Tap): void {
  if (isForFormer(notice?.title ?? action?.dismiss?.label ?? '', timeStamp)) return;
  if (notice) {
    // The page's action may be pressed at once, but the same place now holds its segment.
    last = { label: action?.label ?? '', at: timeStamp };
    yieldNotices();
  } else action?.dismiss?.onPress();
}

/** A route as it stands in the address: without query, groups and closing slash. */
export const plainRoute = (route: string) =>
  route
    .split('?')[0]
    .replace(/\/\([^/]*\)/g, '')
    .replace(/(.)\/$/, '$1') || '/';
