import { type CapsuleState, resolve, yieldNotices } from '@/capsule';

/** Where a tap may lead, which only the shell knows. */
export interface Ways {
  openInbox: () => void;
  openRoute: (route: string) => void;
}

/** A tap on the main pill: to what the notice tells of, what the page offers, or else the inbox. */
export function tapMain(state: CapsuleState, path: string, { openInbox, openRoute }: Ways): void {
  const { mode, notice, action } = resolve(state);
  const route = notice?.route;
  if (route && plainRoute(route) !== plainRoute(path)) openRoute(route);
  else if (notice || mode !== 'action' || !action) openInbox();
  else if (!action.busy && !action.dim) action.onPress();
}

/** A tap on the segment at its side. */
export function tapAside({ notice, action }: CapsuleState): void {
  if (notice) yieldNotices();
  else action?.dismiss?.onPress();
}

/** A route as it stands in the address: without query, groups and closing slash. */
export const plainRoute = (route: string) =>
  route
    .split('?')[0]
    .replace(/\/\([^/]*\)/g, '')
    .replace(/(.)\/$/, '$1') || '/';
