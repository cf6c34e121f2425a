import { bookPreview, type CatalogueBook } from '@/api/books';
import { isFinal } from '@/api/errors';
import { getLangPrefs } from '@/api/languages';
import { normalizeInsight } from '@/lib/insight';
import { scopeGuard } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { onAppActive } from '@/platform/app-state';
import { saveSharedBook } from '@/store/catalogue';
import { isWishlisted } from '@/store/wishlist';

import { type AnalysisOutcome, tellAnalysisOutcome } from './analysis-outcomes';
import { jobStore, storedRecords } from './job-store';
import { isReadable } from './readable-insight';
import { ensureNotificationPermission } from './receipts';
import { onBooksRenamed } from './renamed-books';

const EVERY_MS = 6000;
const LONGEST_MS = 10 * 60_000;

interface AnalysisWatchEntry {
  bookId: string;
  title: string;
  at: number;
  /** Added to the notice that tells how the evaluation has ended. */
  note?: string;
  /**
   * Tells the user even if the book is on the wish list. Usually a finished evaluation brings no
   * notice for such a book, since the wish list shows the ages.
   */
  always?: boolean;
  /** The user has asked for the evaluation, and is told if the service isn't writing one. */
  isWanted?: boolean;
  /** When the evaluation was first seen without a translation for the user. */
  readyAt?: number;
}

const store = jobStore<AnalysisWatchEntry>({
  key: 'analysis_watch',
  read: (stored) =>
    storedRecords(stored).flatMap(({ bookId, title, at, note, always, isWanted }) =>
      typeof bookId !== 'string' || typeof title !== 'string'
        ? []
        : {
            bookId,
            title,
            at: typeof at === 'number' ? at : 0,
            ...(typeof note === 'string' && { note }),
            ...(always === true && { always }),
            ...(isWanted === true && { isWanted }),
          },
    ),
  write: (entries) => entries.map(({ readyAt: _, ...entry }) => entry),
  isLoss: () => false,
  task: {
    id: 'analysis-watch',
    say: (entries, { capsule }) => ({
      title: capsule.jobsTask(entries.length),
      detail: entries.map(({ title }) => title).join(' · '),
    }),
  },
  work: {
    everyMs: EVERY_MS,
    async tick() {
      await getLangPrefs().catch(() => undefined);
      await Promise.all((await store.list()).map(check));
    },
  },
});

type WatchOptions = Pick<AnalysisWatchEntry, 'note' | 'always' | 'isWanted'>;

/** Follows the evaluation that the service is writing, and tells the user how it ended. */
export async function watchAnalysis(
  bookId: string,
  title: string,
  { note, always, isWanted }: WatchOptions = {},
): Promise<void> {
  const more = {
    ...(note && { note }),
    ...(always && { always }),
    ...(isWanted && { isWanted }),
  };
  let isNew = false;
  await store.change((entries) => {
    isNew = !entries.some((entry) => entry.bookId === bookId);
    if (isNew) return [...entries, { bookId, title, at: Date.now(), ...more }];
    if (Object.keys(more).length === 0) return entries;
    return entries.map((entry) => (entry.bookId === bookId ? { ...entry, ...more } : entry));
  });
  if (!isNew) return;
  void ensureNotificationPermission();
  void store.tick();
}

/**
 * Follows an evaluation that was asked for just now. The book's latest state is stored first, so
 * that its page shows at once that the evaluation is under way.
 */
export async function watchRequestedAnalysis(
  bookId: string,
  title: string,
  options?: WatchOptions,
): Promise<void> {
  const guard = scopeGuard();
  const preview = await guard(bookPreview(bookId).catch(() => null));
  if (preview) await guard(save(bookId, preview.book));
  await watchAnalysis(bookId, title, options);
}

export const cancelWatch = (bookId: string): Promise<void> =>
  store.change((entries) => entries.filter((entry) => entry.bookId !== bookId));

export const resumeAnalysisWatch = store.resume;
export const dismissAllAnalysisWatches = (): Promise<void> => store.change(() => []);

const saved = listenerSet<[bookId: string]>();

/** Calls the listener whenever this module has stored the latest state of a book. */
export const subscribeAnalysisSaved = saved.add;

async function save(bookId: string, book: CatalogueBook): Promise<string> {
  const savedId = await saveSharedBook(book).catch(() => bookId);
  new Set([savedId, bookId]).forEach((id) => saved.call(id));
  return savedId;
}

async function check(entry: AnalysisWatchEntry): Promise<void> {
  const guard = scopeGuard();
  const isExpired = Date.now() - entry.at > LONGEST_MS;
  const answer = await guard(
    bookPreview(entry.bookId).catch((error) => {
      // Without an answer the phone asks again later: the evaluation may be finished by now.
      return isFinal(error) ? { status: 'refused', book: null } : null;
    }),
  );
  if (!answer) return;
  const { status, book } = answer;
  const end = async (kind: AnalysisOutcome['kind']) => {
    if (!(await guard(store.take(entry)))) return;
    const bookId = book ? await guard(save(entry.bookId, book)) : entry.bookId;
    const isQuiet =
      kind === 'ready' && !entry.always && (await guard(isWishlisted(bookId).catch(() => false)));
    if (!isQuiet) await guard(tellAnalysisOutcome({ kind, entry, bookId, book }));
  };

  if (book && status === 'analyzing' && (book.ai_status ?? 'none') === 'none') {
    if (book.ai_error) return end('failed');
    if (book.audience === 'adult' || book.audience === 'restricted') return end(book.audience);
  }
  if (status === 'unknown') {
    if (entry.isWanted) return end('later');
    // Otherwise the book's page would say until the next sync that the evaluation is under way.
    if (book) await guard(save(entry.bookId, book));
    return cancelWatch(entry.bookId);
  }
  if (!book || status !== 'ready') return isExpired ? end('gaveUp') : undefined;

  if (isExpired || isReadable(normalizeInsight(book.insight), entry.readyAt)) return end('ready');
  if (entry.readyAt !== undefined) return;
  await guard(save(entry.bookId, book));
  await store.change((entries) =>
    entries.map((other) => (other === entry ? { ...entry, readyAt: Date.now() } : other)),
  );
}

onAppActive((active) => {
  if (active) void store.tick();
});

onBooksRenamed((idNow) =>
  store.change((entries) => {
    const isMoved = ({ bookId }: AnalysisWatchEntry) => idNow(bookId) !== bookId;
    if (!entries.some(isMoved)) return entries;
    const watched = new Map<string, AnalysisWatchEntry>();
    for (const entry of entries.filter((one) => !isMoved(one))) watched.set(entry.bookId, entry);
    for (const entry of entries.filter(isMoved)) {
      const bookId = idNow(entry.bookId);
      const there = watched.get(bookId);
      const note = there?.note ?? entry.note;
      watched.set(bookId, { ...entry, ...there, bookId, note });
    }
    return [...watched.values()];
  }),
);
