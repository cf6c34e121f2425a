import { ApiError } from '@/api/errors';
import { addToShelf } from '@/api/scanning';
import { type ScanMode } from '@/jobs/scan-drafts';
import { leavesShelf } from '@/jobs/shelve-book';
import { type Book, getBook } from '@/store/books';
import { getBookReadStats } from '@/store/reading-stats';
import { bringHome } from '@/store/set-shelving';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';

import { openCheckin } from '../checkin/open-checkin';
import { type BatchPlace } from '../places/batch-place';
import { fileBook, shelvedLabel } from '../places/file-book';
import { offerWholeSet } from '../sets/offer';
import { noteBefore } from '../visit/take-back';
import { celebrateAdd } from '../visit/tell';
import { type Visit } from '../visit/visit';

interface Chosen {
  /** The book's id at the service; `localId` is the one on this phone. */
  bookId: string;
  localId: string;
  isbn: string;
  mode: ScanMode;
  isNew: boolean;
  place: BatchPlace | null;
}

interface Shelved {
  isbn?: string | null;
  isNew?: boolean;
  /** The unidentified book that has become this one. */
  placeholder?: string | null;
}

/** Shows that a book is on the shelf, and counts it. */
export function tellShelved(
  visit: Visit,
  book: Book,
  sub: string,
  { isbn, isNew = true, placeholder = null }: Shelved = {},
): void {
  const title = shownTitle(book);
  countAdded(visit, title, placeholder);
  const last = { title, sub, bookId: book.id, isbn, wasNew: isNew };
  visit.put({ last, counted: new Set([...visit.get().counted, book.id]) });
}

/** Shows that a book was added, and counts it, unless it was counted before it had a name. */
export function countAdded(visit: Visit, title: string, placeholder: string | null): void {
  celebrateAdd(visit, title);
  const { scanned, counted } = visit.get();
  const isCounted = placeholder !== null && counted.has(visit.idNow(placeholder));
  if (!isCounted) visit.put({ scanned: scanned + 1 });
}

/** Counts a book whose name was not found: it stands on the shelf all the same. */
export function countUnknown(visit: Visit, bookId: string): void {
  const { scanned, counted } = visit.get();
  if (counted.has(bookId)) return;
  visit.put({ scanned: scanned + 1, counted: new Set([...counted, bookId]) });
}

/**
 * Puts the book on the family's shelf at the service, and tells whether it is new there. Without a
 * connection that is undefined, and the service hears of the book later.
 */
async function shelveOnService(bookId: string, scannedIsbn: string): Promise<boolean | undefined> {
  try {
    return (await addToShelf(bookId, { scannedIsbn })).first_time;
  } catch (error) {
    if (error instanceof ApiError && error.status === 0) return undefined;
    throw error;
  }
}

/** The user has said which book a barcode stands for: it goes on the shelf. */
export async function shelveScanned(visit: Visit, chosen: Chosen): Promise<void> {
  const { guard } = visit;
  const { bookId, localId, isbn, mode, place } = chosen;
  const stays = await guard(leavesShelf(mode === 'checkin'));
  await guard(noteBefore(visit, [localId]));
  const isNew = !stays && ((await guard(shelveOnService(bookId, isbn))) ?? chosen.isNew);
  if (!stays) await guard(bringHome(localId));
  const filed = await fileBook(visit, localId, place, isNew);
  void sync();
  const book = await guard(getBook(visit.idNow(localId)));
  if (!book || visit.closing) return;
  if (mode === 'checkin') {
    const { count: readCount } = await guard(getBookReadStats(book.id));
    await openCheckin(visit, book, { readCount, isNew, scanIsbn: isbn });
    return;
  }
  tellShelved(visit, book, shelvedLabel(filed), { isbn, isNew });
  void offerWholeSet(visit, book.id, place);
}
