import { onLocalScopeWiped } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { getDb } from '@/store/db';
import { kvGet } from '@/store/kv';
import { SYNCED_TABLES } from '@/store/schema';

export const LAST_SYNCED_AT = 'last_synced_at';

export interface SyncState {
  running: boolean;
  /**
   * Much is on its way: this phone hasn't synced for days, or the service has more for it than fits
   * into one answer.
   */
  catchingUp: boolean;
  /** When the last pass got to its end; takes a new value with every such pass. */
  lastSyncedAt: string | null;
  /** How many rows and new books are yet to be sent. */
  pendingCount: number;
  /** Why the last pass failed, for the user. */
  error: string | null;
}

let state: SyncState = {
  running: false,
  catchingUp: false,
  lastSyncedAt: null,
  pendingCount: 0,
  error: null,
};
const listeners = listenerSet<[SyncState]>();

export const syncState = (): SyncState => state;

const COUNT = [
  ...SYNCED_TABLES.map((table) => `(SELECT COUNT(*) FROM ${table} WHERE dirty > 0)`),
  `(SELECT COUNT(*) FROM books WHERE pending = 1)`,
].join(' + ');

async function countPending(): Promise<number> {
  const db = await getDb();
  return (await db.getFirst<{ count: number }>(`SELECT ${COUNT} AS count`))?.count ?? 0;
}

/** Reads the database again, and tells all listeners. What can't be read stays as it was. */
export async function refreshState(fields: Partial<SyncState> = {}): Promise<void> {
  const [pendingCount, lastSyncedAt] = await Promise.all([
    countPending().catch(() => state.pendingCount),
    kvGet(LAST_SYNCED_AT).catch(() => state.lastSyncedAt),
  ]);
  state = { ...state, pendingCount, lastSyncedAt, ...fields };
  listeners.call(state);
}

/** How the last sync went in the former family says nothing about the next one. */
onLocalScopeWiped(() => {
  state = { ...state, lastSyncedAt: null, pendingCount: 0, error: null };
  listeners.call(state);
});

/** The listener is first called at the next change. */
export const onSyncState = listeners.add;

/** Calls the listener at once, and then at each change. */
export function subscribeSync(listener: (state: SyncState) => void): () => void {
  const leave = listeners.add(listener);
  listener(state);
  return leave;
}

/**
 * Counts the changes that are yet to be sent. Throws if the database can't be read: an old count
 * might hide changes that would be lost.
 */
export async function pendingCount(): Promise<number> {
  const count = await countPending();
  await refreshState();
  return count;
}
