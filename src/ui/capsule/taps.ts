import { type GestureResponderEvent } from 'react-native';

import {
  type CapsuleState,
  dismissNotice,
  getCapsuleState,
  resolve,
  yieldNotices,
} from '@/capsule';

import { SECOND_TAP_MS } from '../second-tap';

/** Functions that open what a tap leads to. `shell/root-hosts.tsx` passes them in. */
export interface Ways {
  openInbox: () => void;
  openRoute: (route: string) => void;
}

type Tap = Pick<GestureResponderEvent, 'timeStamp'>;

const NONE = { label: '', at: -Infinity };
let last = NONE;

/**
 * Whether a tap was meant for what the capsule has shown before. The capsule stays in place when
 * its label changes, so the second of two quick taps may hit something that the first has only just
 * brought.
 */
export function isForFormer(label: string, at: number): boolean {
  const isQuick = at - last.at < SECOND_TAP_MS;
  last = { label: isQuick ? last.label : label, at };
  return label !== last.label;
}

/**
 * Dismisses the notice. The next tap isn't dropped, however quick: the user may press at once what
 * the notice has covered.
 */
export function tapNoticeAway(): void {
  last = NONE;
  dismissNotice();
}

/**
 * A tap on the main pill opens the notice's page, runs the page's action, or opens the inbox. The
 * notice in `state` is the one that the user has seen, which may have gone or changed since.
 */
export function tapMain(
  state: CapsuleState,
  path: string,
  { openInbox, openRoute }: Ways,
  { timeStamp }: Tap,
): void {
  const { mode, notice, action } = resolve(state);
  const label = notice?.title ?? action?.label ?? mode;
  const { notice: latest } = getCapsuleState();
  // If the first of two quick taps has brought a notice, the second one mustn't repeat the action.
  if (isForFormer(latest === notice ? label : `${label} ${latest?.title}`, timeStamp)) return;
  const route = notice?.route;
  if (route && plainRoute(route) !== plainRoute(path)) openRoute(route);
  else if (notice || mode !== 'action' || !action) openInbox();
  else if (!action.busy && !action.dim) action.onPress();
}

/** A tap on the segment at the main pill's side. */
export function tapAside({ notice, action }: CapsuleState, { timeStamp }: Tap): void {
  if (isForFormer(notice?.title ?? action?.dismiss?.label ?? '', timeStamp)) return;
  if (notice) {
    // The page's action may be pressed at once. But where the notice had its ×, the page may have a
    // segment of its own, and a second quick tap must not press that.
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
