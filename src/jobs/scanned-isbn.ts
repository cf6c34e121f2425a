import { bookPreview } from '@/api/books';
import { ApiError } from '@/api/errors';
import { addToShelf, type ScanAnswer, scanIsbn } from '@/api/scanning';
import { isAnyEdition, isUnidentified, PENDING_TITLE } from '@/lib/book-title';
import { currentScopeEpoch, ScopeLeft, scopeGuard } from '@/lib/scope';
import { unfinished } from '@/lib/unfinished';
import { setFamilyFact } from '@/store/book-facts';
import { type Book, getBook } from '@/store/books';
import { type CatalogueBook } from '@/store/catalogue';
import {
  addLocalBook,
  bookOfCode,
  findBookByIsbn,
  findBooksByScannedIsbn,
  scanIsbnIsUnique,
  type ScannedBook,
} from '@/store/scanned-books';
import { getDb } from '@/store/db';
import { bringHome } from '@/store/set-shelving';
import { bookIdNow, sync, syncFresh } from '@/sync';

import { watchIdentify } from './identify-watch';
import { type IsbnCandidate, pickFromLocal, pickFromServer } from './isbn-candidates';
import { storeAnswer } from './latest-book';
import { leavesShelf } from './shelve-book';

/** How long a scan waits for its book to come with a sync. */
export const SCAN_SYNC_WAIT_MS = 3000;

const FOUND_MS = [2500, 10_000];

/** What a scanned barcode has led to. */
export interface ScanResolution {
  bookId: string;
  title: string;
  /** The book has come onto the shelf with this scan. */
  isNew: boolean;
  /**
   * `identifying`: the book's name may still be found, and the phone waits for it. `unknown`: the
   * search has ended without a name.
   */
  status: 'resolved' | 'ambiguous' | 'identifying' | 'unknown';
  /** The books to choose from, when the barcode stands for several. */
  candidates?: IsbnCandidate[];
}

const localStatus = (book: Book): ScanResolution['status'] => {
  if (!isUnidentified(book)) return 'resolved';
  // The service hasn't searched yet for a book that was scanned offline.
  return book.pending || book.ai_status === 'pending' ? 'identifying' : 'unknown';
};

const watchInsight = (book: Book) => {
  if (book.ai_status === 'pending') {
    void watchIdentify(book.id, { kind: 'insight', title: book.title });
  }
};

/** Whether the user has to hear of a failure. After any other one the scan goes on without the service. */
const mustBeTold = (error: unknown) =>
  error instanceof ScopeLeft ||
  (error instanceof ApiError && [401, 403, 429].includes(error.status));

/** The book that a barcode means beyond doubt, if this phone knows its name. */
async function knownHere(isbn: string): Promise<ScannedBook | null> {
  const known = await bookOfCode(isbn, await findBooksByScannedIsbn(isbn));
  return known && !isUnidentified(known) ? known : null;
}

async function resolve(isbn: string, isToLog: boolean): Promise<ScanResolution> {
  const guard = scopeGuard();
  const shelves = !(await guard(leavesShelf(isToLog)));
  const syncs = () => guard(syncFresh(SCAN_SYNC_WAIT_MS).catch(() => null));
  let known = await guard(knownHere(isbn));
  if (known && isAnyEdition(known)) {
    // Only the title of this book is known, not its edition. If the other parent has scanned a copy
    // meanwhile, the scanned edition may have taken this book's place.
    await syncs();
    known = await guard(knownHere(isbn));
  }
  if (known) {
    if (shelves) await guard(bringHome(known.id));
    if (isAnyEdition(known)) {
      // With the barcode noted, the book counts as this very edition. Otherwise another edition
      // that is scanned next would take its place.
      await guard(setFamilyFact(known.id, 'scanned_isbn', isbn));
      await syncs();
    }
    watchInsight(known);
    const isNew = shelves && !known.on_shelf;
    return { bookId: known.id, title: known.title, isNew, status: 'resolved' };
  }
  const answer = await guard(scanIsbn(isbn)).catch((error) => {
    if (mustBeTold(error)) throw error;
    return null;
  });
  // If the user has just lost the right to change the shelf, the service answers without shelving
  // the book. It then refuses this request, so that the user is told why.
  if (!isToLog && answer?.on_shelf === false) await guard(addToShelf(answer.book_id!));
  return guard(answer ? fromAnswer(isbn, answer) : withoutService(isbn, shelves));
}

const underWay = new Map<string, Promise<ScanResolution>>();

/**
 * Finds the book behind a barcode and puts it on the shelf. Without the service the book is filed all
 * the same. A barcode that is seen again while it is being resolved is the same scan.
 */
export function resolveScannedIsbn(
  isbn: string,
  { isToLog = false } = {},
): Promise<ScanResolution> {
  const scan = `${currentScopeEpoch()}:${isbn}`;
  const resolving =
    underWay.get(scan) ??
    unfinished(resolve(isbn, isToLog)).finally(() => void underWay.delete(scan));
  underWay.set(scan, resolving);
  return resolving;
}

/**
 * Waits for a book's name, with two extra syncs: most books get their names within moments, and
 * their covers a little later.
 */
export function followName(bookId: string, isbn: string): void {
  void watchIdentify(bookId, { isbn }).catch(() => undefined);
  const epoch = currentScopeEpoch();
  const look = () => void (epoch === currentScopeEpoch() && sync());
  for (const ms of FOUND_MS) setTimeout(look, ms);
}

async function fromAnswer(isbn: string, answer: ScanAnswer): Promise<ScanResolution> {
  const { book_id: bookId = '', book: record, first_time, cached } = answer;
  if (answer.status === 'ambiguous') {
    const candidates = (answer.candidates ?? []).map(pickFromServer);
    const title = candidates[0]?.title || PENDING_TITLE;
    return { bookId, title, isNew: false, status: 'ambiguous', candidates };
  }
  // Watched from here on, so that the user hears of the name even after leaving the scanner while
  // the book is still on its way.
  if (answer.status === 'identifying') await watchIdentify(bookId, { isbn });
  const book = await syncThenGetBook(bookId, async (isSynced) =>
    isSynced ? (await bookPreview(bookId)).book : (record ?? null),
  );
  const status = answer.status ?? (book ? localStatus(book) : 'identifying');
  if (status === 'identifying') followName(book?.id ?? bookId, isbn);
  else if (status === 'resolved' && book) watchInsight(book);
  return {
    bookId: book?.id ?? bookId,
    title: book?.title ?? PENDING_TITLE,
    isNew: first_time ?? !cached,
    status,
  };
}

async function withoutService(isbn: string, shelves: boolean): Promise<ScanResolution> {
  const matches = await findBooksByScannedIsbn(isbn);
  const [first] = matches;
  if (first && !scanIsbnIsUnique(isbn, matches)) {
    const candidates = matches.map(pickFromLocal);
    return { bookId: first.id, title: first.title, isNew: false, status: 'ambiguous', candidates };
  }
  const db = await getDb();
  // In one step, since a sync may bring the book or give it another id.
  const { book, isNew } = await db.withTransaction(async (tx) => {
    const known = await findBookByIsbn(isbn, tx);
    if (known && shelves) await bringHome(known.id, tx);
    const pending = { isbn, title: PENDING_TITLE, meta_source: 'pending' };
    return { book: known ?? (await addLocalBook(pending, { shelve: shelves }, tx)), isNew: !known };
  });
  if (isNew) void watchIdentify(book.id, { isbn });
  const status = isNew ? 'identifying' : localStatus(book);
  return { bookId: book.id, title: book.title, isNew: isNew && shelves, status };
}

/**
 * Gives the next sync a moment to bring the book. If the sync fails or takes too long, `fetchBook`
 * gets the service's record of the book instead. It does the same when the sync succeeds without
 * bringing the book, which may have become another one.
 */
export async function syncThenGetBook(
  bookId: string,
  fetchBook?: (isSynced: boolean) => Promise<CatalogueBook | null>,
): Promise<Book | null> {
  const guard = scopeGuard();
  const synced = await guard(syncFresh(SCAN_SYNC_WAIT_MS).catch(() => null));
  const isClean = synced !== null && !synced.running && !synced.error;
  const book = await guard(getBook(bookIdNow(bookId)).catch(() => null));
  if (!fetchBook || (book && isClean)) return book;

  const record = await guard(fetchBook(isClean).catch(() => null));
  if (!record) return book;
  return (await guard(storeAnswer(record).catch(() => null))) ?? book;
}
