import { localDataRev } from '@/store/db';
import { subscribeSync } from '@/sync';

/** Calls the listener after each successful sync; if there has been one already, also at once. */
export function onSynced(listener: () => void): () => void {
  let last: string | null = null;
  return subscribeSync(({ running, lastSyncedAt }) => {
    if (running || !lastSyncedAt || lastSyncedAt === last) return;
    last = lastSyncedAt;
    listener();
  });
}

/** Calls the listener after later syncs only: the caller has just loaded what earlier ones brought. */
export function onLaterSync(listener: () => void): () => void {
  let last: string | null | undefined;
  return subscribeSync(({ lastSyncedAt }) => {
    const isNew = last !== undefined && lastSyncedAt !== null && lastSyncedAt !== last;
    last = lastSyncedAt;
    if (isNew) listener();
  });
}

/** For a screen that loads again after a sync, but only if the data has changed since its last load. */
export function syncedLoads() {
  let seen = -1;
  return {
    async load<T>(load: () => Promise<T>): Promise<T> {
      const rev = localDataRev();
      const data = await load();
      seen = rev;
      return data;
    },
    follow: (reload: () => void) =>
      onLaterSync(() => {
        if (seen !== localDataRev()) reload();
      }),
  };
}

export type SyncedLoads = ReturnType<typeof syncedLoads>;
