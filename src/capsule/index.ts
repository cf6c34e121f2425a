import { useSyncExternalStore } from 'react';

import { listenerSet } from '@/lib/signal';

import { forgetInbox, loadInboxOnce } from './inbox';
import { forgetNotices } from './notices';
import { changeCapsule, getCapsuleState, onCapsuleChange } from './state';
import { forgetLingering } from './tasks';
import { type CapsuleState } from './types';

export * from './guide-arrow';
export * from './handoff';
export {
  clearInbox,
  deleteInboxesOf,
  dropInboxByRef,
  INBOX_LIFE_MS,
  INBOX_MOST,
  inboxHasRef,
  markInboxSeen,
  reloadInbox,
  renameBooksInInbox,
  setInboxPins,
} from './inbox';
export { capsuleWillSplit, resolve, type CapsuleMode } from './mode';
export {
  dismissNotice,
  noticePresenting,
  noticeSettled,
  notify,
  yieldNotices,
  type NoticeOptions,
} from './notices';
export { clearPageAction, setCapsuleStandIn, setPageAction } from './page-action';
export { getCapsuleState } from './state';
export { getTasks, removeTask, upsertTask } from './tasks';
export type * from './types';

/** Calls the listener at once and after every change. Loads the inbox if it isn't loaded yet. */
export function subscribeCapsule(listener: (state: CapsuleState) => void): () => void {
  const leave = onCapsuleChange(listener);
  loadInboxOnce();
  listener(getCapsuleState());
  return leave;
}

export const useCapsule = (): CapsuleState =>
  useSyncExternalStore(subscribeCapsule, getCapsuleState, getCapsuleState);

const requests = listenerSet();

/** Opens the inbox over the screen in front. */
export const requestInbox = requests.call;
export const onInboxRequest = requests.add;

/** Empties the capsule when the local data is wiped. The page's action and the capsule's look stay. */
export function resetCapsule(): void {
  forgetNotices();
  forgetLingering();
  forgetInbox();
  changeCapsule({ notice: null, tasks: [], inbox: [], pins: [], unseen: 0 });
}
