import { listenerSet } from '@/lib/signal';

/** Counts the changes since the start; whoever remembers it knows whether a reading is still good. */
let revision = 0;
let openTransactions = 0;
let noticePending = false;
const listeners = listenerSet();

export const localDataRev = (): number => revision;

/** For what isn't the family's data, but would be missed with them: no screen waits to hear of it. */
export const countWrite = (): void => void (revision += 1);

/** Called once after a burst of writes or a whole transaction, not at subscription. */
export const subscribeLocalData = listeners.add;

// Settings, marks and caches live in `kv`: they wake no screen.
const UNHEARD =
  /^\s*(?:PRAGMA|(?:INSERT\s+(?:OR\s+\w+\s+)?INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+kv)(?!\w)/i;

export const isFamilyWrite = (sql: string): boolean => !UNHEARD.test(sql);

export function bumpLocalRev(sql?: string): void {
  if (sql !== undefined && !isFamilyWrite(sql)) return;
  revision += 1;
  if (openTransactions > 0 || noticePending) return;
  noticePending = true;
  setTimeout(() => {
    noticePending = false;
    listeners.call();
  }, 0);
}

/** Listeners hear of what the task changes when it has ended, once. */
export async function tellAtEnd<T>(task: () => Promise<T>): Promise<T> {
  const before = revision;
  openTransactions += 1;
  try {
    return await task();
  } finally {
    openTransactions -= 1;
    // What was read meanwhile may be from before the change.
    if (revision !== before) bumpLocalRev();
  }
}
