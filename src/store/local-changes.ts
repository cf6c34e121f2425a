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

const sent = listenerSet();
/** Called when changes have been sent: no news to a screen, but to whoever counts what would be lost. */
export const subscribeSent = sent.add;
export const tellSent = sent.call;

// Settings, marks and caches live in `kv`: they wake no screen.
const UNHEARD =
  /^\s*(?:PRAGMA|(?:INSERT\s+(?:OR\s+\w+\s+)?INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+kv)(?!\w)/i;
// Nor does it that a row has been sent, or under which revision.
const SENT = /^\s*UPDATE\s+\w+\s+SET\s+(?:dirty = 0|rev = [^,]+)\s(?:WHERE|FROM)\s/i;

export const isFamilyWrite = (sql: string): boolean => !UNHEARD.test(sql) && !SENT.test(sql);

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
