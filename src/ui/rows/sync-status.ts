/*
 * Picks the first label that fits, so a running sync hides an old error, and an error hides the
 * pending count.
 */
import { type UiStrings } from '@/strings';
import { type SyncState } from '@/sync/state';

const JUST_NOW_MS = 90_000;
const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** How the sync stands, in a few words. */
export function syncStatusLabel(
  state: SyncState | null | undefined,
  { settingsPage: t }: Pick<UiStrings, 'settingsPage'>,
): string {
  if (state?.running) return t.syncRunning;
  if (state?.error) return t.syncFailed;
  if (state && state.pendingCount > 0) return t.syncPending(state.pendingCount);
  if (!state?.lastSyncedAt) return '—';
  const since = Date.now() - new Date(state.lastSyncedAt).getTime();
  if (since < JUST_NOW_MS) return t.syncJustNow;
  // At exactly 90 seconds 1.5 rounds up to 2, and from 59.5 minutes on it gives 60.
  if (since < HOUR_MS) return t.syncMinsAgo(Math.round(since / MINUTE_MS));
  return t.syncAt(state.lastSyncedAt);
}
