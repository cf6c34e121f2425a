/*
 * Follows imports that the service is still working on, and tells listeners when one has finished.
 * The ids live in a job store, whose timer ticks every 15 seconds while there are imports and the
 * user is signed in. A tick asks about the imports one after another, and an answer either updates
 * the remaining count or removes the import. If one has left the list by the end of the tick, a
 * sync is started.
 */
import { isDefinitiveMiss } from '@/api/errors';
import { getImport, type ImportRecord } from '@/api/imports';
import { scopeGuard } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { sync } from '@/sync';

import { jobStore } from './job-store';

const EVERY_MS = 15_000;

/** Books from another app's spreadsheet that the service is still looking up. */
interface WatchedImport {
  id: string;
  /** How many books are still to be found. */
  left: number;
}

export interface ImportDone {
  id: string;
  shelved: number;
  /** How many books the user still has to check. */
  check: number;
}

const ended = listenerSet<[ImportDone]>();

export const onImportDone = ended.add;

const store = jobStore<WatchedImport>({
  key: 'import.watch',
  // Only ids are stored, so after a restart a count is 0 until the service answers: `["a", 5]`
  // becomes one import, `a`, with 0 left.
  read: (stored) =>
    Array.isArray(stored)
      ? stored.flatMap((id) => (typeof id === 'string' ? { id, left: 0 } : []))
      : [],
  write: (imports) => imports.map(({ id }) => id),
  isLoss: () => false,
  work: {
    everyMs: EVERY_MS,
    async tick() {
      const before = await store.list();
      for (const watched of before) await look(watched);
      const now = await store.list();
      if (before.some(({ id }) => !now.some((other) => other.id === id))) void sync();
    },
  },
});

const isSame = (id: string) => (other: WatchedImport) => other.id === id;

export const watchImport = (id: string, left: number): Promise<void> =>
  store.change((imports) =>
    imports.some(isSame(id))
      ? imports.map((other) => (other.id === id ? { id, left } : other))
      : [...imports, { id, left }],
  );

/** Calls the listener once the imports are loaded, and after every change. */
export const subscribeImports = (
  listener: (state: { running: readonly WatchedImport[] }) => void,
) => store.subscribe((running) => listener({ running }));

export const resumeImportWatch = store.resume;

async function look({ id }: WatchedImport): Promise<void> {
  const guard = scopeGuard();
  // A definitive miss becomes 'gone' and ends the watch. After any other error the import stays as
  // it is, and the next tick asks again.
  const answer = await guard(
    getImport(id).catch((error): ImportRecord | 'gone' | null =>
      isDefinitiveMiss(error) ? 'gone' : null,
    ),
  );
  if (!answer) return;
  if (answer !== 'gone' && answer.status === 'running') {
    const { lookup, match } = answer.counts;
    // Books in either state are unfinished: with lookup 3 and match 2, 5 are left.
    await guard(watchImport(id, lookup + match));
    return;
  }
  // Removed before it is reported, so that a later tick can't find it and report it twice.
  await guard(store.change((imports) => imports.filter((other) => other.id !== id)));
  if (answer === 'gone') return;
  const { shelved, check } = answer.counts;
  ended.call({ id, shelved, check });
}
