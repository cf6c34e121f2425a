import { onLocalScopeWiped } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { getDb } from '@/store/db';
import { kvGet } from '@/store/kv';
import { SYNCED_TABLES } from '@/store/schema';

export const LAST_SYNCED_AT = 'last_synced_at';

export interface SyncState {
  running: boolean;
  /** Much is on its way: this phone was away for days, or is new to the family. */
  catchingUp: boolean;
  /** When the last pass got to its end; takes a new value with every such pass. */
  lastSyncedAt: string | null;
  /** Rows that the service has yet to get. */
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

/** Looks at the database again and tells everybody; one that can't be read leaves what was known. */
export async function refreshState(fields: Partial<SyncState> = {}): Promise<void> {
  const [pendingCount, lastSyncedAt] = await Promise.all([
    countPending().catch(() => state.pendingCount),
    kvGet(LAST_SYNCED_AT).catch(() => state.lastSyncedAt),
  ]);
  state = { ...state, pendingCount, lastSyncedAt, ...fields };
  listeners.call(state);
}

/** How it went in the former family tells nothing about the next one. */
onLocalScopeWiped(() => {
  state = { ...state, lastSyncedAt: null, pendingCount: 0, error: null };
  listeners.call(state);
});

/** Silent until the next change. */
export const onSyncState = listeners.add;

/** Calls the listener at once. */
export function subscribeSync(listener: (state: SyncState) => void): () => void {
  const leave = listeners.add(listener);
  listener(state);
  return leave;
}

/** Fails where the state goes on with what was known: somebody is about to rely on it. */
export async function pendingCount(): Promise<number> {
  const count = await countPending();
  await refreshState();
  return count;
}
