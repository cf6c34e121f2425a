import { listenerSet } from '@/lib/signal';

/**
 * Counts the changes since the app has started. As long as this number is the same as when some
 * data was loaded, that data is current.
 */
let revision = 0;
let openTransactions = 0;
let noticePending = false;
const listeners = listenerSet();

export const localDataRev = (): number => revision;

/**
 * Raises the revision for a change that isn't family data, but that a wipe would lose as well, such
 * as a reading that isn't logged until its book has a name. Before a wipe, the phone counts what
 * would be lost, and counts again if the revision has changed since. No listener is called.
 */
export const countWrite = (): void => void (revision += 1);

/** Calls the listener once after a burst of writes or a whole transaction, not at subscription. */
export const subscribeLocalData = listeners.add;

const sent = listenerSet();
/**
 * Calls the listener when changes have been sent. Screens look the same afterwards, but a wipe of
 * the phone's data would lose fewer changes.
 */
export const subscribeSent = sent.add;
export const tellSent = sent.call;

// Settings, marks and caches live in `kv`. Writing them doesn't make screens load again.
const UNHEARD =
  /^\s*(?:PRAGMA|(?:INSERT\s+(?:OR\s+\w+\s+)?INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+kv)(?!\w)/i;
// Screens don't load again either when a statement only notes that a row was sent, or its revision.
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

/** Runs a transaction. Listeners are called once, after its end, however much it has changed. */
export async function tellAtEnd<T>(task: () => Promise<T>): Promise<T> {
  const before = revision;
  openTransactions += 1;
  try {
    return await task();
  } finally {
    openTransactions -= 1;
    // Screens may have loaded old data while the transaction ran, when the revision counted its
    // changes already. Raising the revision once more makes them load again.
    if (revision !== before) bumpLocalRev();
  }
}
