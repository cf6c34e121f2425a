import { localDataRev } from '@/store/db';
import { subscribeSync } from '@/sync';

/** Calls the listener after each pass that went through. */
export function onSynced(listener: () => void): () => void {
  let last: string | null = null;
  return subscribeSync(({ running, lastSyncedAt }) => {
    if (running || !lastSyncedAt || lastSyncedAt === last) return;
    last = lastSyncedAt;
    listener();
  });
}

/** The same, for what loads by itself at first: what was synced before is in it. */
export function onLaterSync(listener: () => void): () => void {
  let last: string | null | undefined;
  return subscribeSync(({ lastSyncedAt }) => {
    const isNew = last !== undefined && lastSyncedAt !== null && lastSyncedAt !== last;
    last = lastSyncedAt;
    if (isNew) listener();
  });
}

/** The same, for a screen: a pass that has brought nothing leaves it as it is. */
export function onSyncedChanges(listener: () => void): () => void {
  let seen = localDataRev();
  return onLaterSync(() => {
    if (seen === localDataRev()) return;
    seen = localDataRev();
    listener();
  });
}
