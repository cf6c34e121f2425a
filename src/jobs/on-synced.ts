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

/** The same, for a screen: it loads again only when something has changed since it last did. */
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
