import { getCachedChildId } from '@/api/access';
import { isFinal } from '@/api/errors';
import { getLangPrefs } from '@/api/languages';
import { lookupLater, type QueuedAnswer } from '@/api/scanning';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { subscribeSync, sync, type SyncState, waitForSyncIdle } from '@/sync';

import { type IdentifyOutcome, tellIdentifyOutcomes } from './identify-outcomes';
import { type IdentifyWatchEntry, judgeWatched, type Verdict } from './identify-verdict';
import { jobStore, storedRecords } from './job-store';
import { logOwedReadings } from './log-owed-readings';
import { onSynced } from './on-synced';
import { type CheckinIntent, oweReading } from './owed-readings';
import { onBooksRenamed } from './renamed-books';
import { addScanDraft } from './scan-drafts';

export type { IdentifyWatchEntry } from './identify-verdict';

const EVERY_MS = 20_000;

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

const store = jobStore<IdentifyWatchEntry>({
  key: 'identify_watch',
  read: (stored) =>
    storedRecords(stored).flatMap(({ bookId, kind, isbn, title, at, isUnasked, isWanted }) =>
      typeof bookId !== 'string'
        ? []
        : {
            bookId,
            kind: kind === 'insight' ? 'insight' : 'title',
            isbn: textOrNull(isbn),
            title: textOrNull(title),
            at: typeof at === 'number' ? at : Date.now(),
            ...(isUnasked === true && { isUnasked }),
            ...(isWanted === true && { isWanted }),
          },
    ),
  isLoss: () => false,
  work: {
    everyMs: EVERY_MS,
    async tick(live) {
      await sync().catch(() => undefined);
      await waitForSyncIdle();
      if (live()) await look(live);
    },
  },
});

export interface WatchOptions extends CheckinIntent {
  kind?: IdentifyWatchEntry['kind'];
  isbn?: string | null;
  title?: string | null;
  isWanted?: boolean;
}

const watch = (entry: IdentifyWatchEntry): Promise<void> =>
  store.change((entries) => {
    const known = entries.find(({ bookId }) => bookId === entry.bookId);
    if (!known) return [...entries, entry];
    const isUnasked = entry.isUnasked && known.kind === 'title';
    if (!isUnasked && !entry.isWanted) return entries;
    const more = { ...(isUnasked && { isUnasked }), ...(entry.isWanted && { isWanted: true }) };
    return entries.map((other) => (other === known ? { ...known, ...more } : other));
  });

/** Follows a book until it has its title and evaluation, and tells the user how it went. */
export async function watchIdentify(
  bookId: string,
  { kind = 'title', isbn = null, title = null, isWanted, ...promise }: WatchOptions = {},
): Promise<void> {
  await oweReading(bookId, promise);
  await watch({ bookId, kind, isbn, title, at: Date.now(), ...(isWanted && { isWanted }) });
}

/**
 * Asks the service to search for the book's title again, and follows that search. If no answer
 * comes, the phone asks once more after a later sync.
 */
export async function queueLookupAndWatch(
  bookId: string,
  { isbn = null, ...promise }: Omit<WatchOptions, 'kind' | 'title'>,
): Promise<QueuedAnswer> {
  const guard = scopeGuard();
  await guard(oweReading(bookId, promise));
  const follow = (isUnasked: boolean) =>
    watch({ bookId, kind: 'title', isbn, title: null, at: Date.now(), isUnasked });
  try {
    const answer = await guard(lookupLater(bookId));
    if (answer.queued || answer.reason === 'running') await follow(false);
    return answer;
  } catch (error) {
    if (!isFinal(error) && !(error instanceof ScopeLeft)) await follow(true);
    throw error;
  }
}

export const unwatchIdentify = (bookId: string): Promise<void> =>
  store.change((entries) => entries.filter((entry) => entry.bookId !== bookId));

/** Ends the watch for a title, of one book or of whatever book has this barcode. */
export const unwatchTitle = (of: { bookId: string } | { isbn: string }): Promise<void> => {
  const isMeant = (entry: IdentifyWatchEntry) =>
    'isbn' in of ? entry.isbn === of.isbn : entry.bookId === of.bookId;
  return store.change((entries) =>
    entries.filter((entry) => entry.kind !== 'title' || !isMeant(entry)),
  );
};

export const isWatchingIdentify = async (bookId: string): Promise<boolean> =>
  (await store.list()).some((entry) => entry.bookId === bookId);

export const subscribeIdentifyWatch = store.subscribe;
export const resumeIdentifyWatch = store.resume;
export const dismissAllIdentifyWatches = (): Promise<void> => store.change(() => []);

const withoutTwins = (entries: IdentifyWatchEntry[]) =>
  entries.filter(({ bookId }, at) => entries.findIndex((one) => one.bookId === bookId) === at);

onBooksRenamed((idNow) =>
  store.change((entries) =>
    withoutTwins(
      entries.map((entry) => {
        const bookId = idNow(entry.bookId);
        // The service begins to search for a book that was scanned offline only when it gives the
        // book an id. So the time that a search may take begins now.
        return bookId === entry.bookId ? entry : { ...entry, bookId, at: Date.now() };
      }),
    ),
  ),
);

let synced: SyncState | null = null;

subscribeSync((state) => void (synced = state));
onSynced(() => void store.tick(look));

/**
 * Whether the last sync has succeeded. Without news from the service, no evaluation counts as
 * having taken too long.
 */
const hasHeard = () => Boolean(synced?.lastSyncedAt) && !synced?.running && !synced?.error;

async function look(live: () => boolean): Promise<void> {
  await getLangPrefs().catch(() => undefined);
  const isChild = Boolean(await getCachedChildId());
  await logOwedReadings();
  if (!live()) return;
  const verdicts = new Map<IdentifyWatchEntry, Verdict>();
  for (const entry of await store.list()) {
    const verdict = await judgeWatched(entry, hasHeard);
    // The user may have named the book meanwhile.
    const isWatched = (await store.list()).includes(entry);
    if (!live()) return;
    if (verdict.draft && isWatched) await addScanDraft(verdict.draft);
    verdicts.set(entry, verdict);
  }
  const outcomes: IdentifyOutcome[] = [];
  await store.change((entries) => {
    const followed = entries.flatMap((entry) => {
      const { next, outcome } = verdicts.get(entry) ?? { next: entry };
      if (outcome) outcomes.push(outcome);
      return next ?? [];
    });
    return withoutTwins(followed);
  });
  if (live()) tellIdentifyOutcomes(outcomes, isChild);
}
