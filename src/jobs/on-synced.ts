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
