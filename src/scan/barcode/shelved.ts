import { ApiError } from '@/api/errors';
import { addToShelf } from '@/api/scanning';
import { type ScanMode } from '@/jobs/scan-drafts';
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
  /** Under which the service knows it; `localId` is its id on this phone. */
  bookId: string;
  localId: string;
  isbn: string;
  mode: ScanMode;
  isNew: boolean;
  place: BatchPlace | null;
}

/** Tells that a book is on the shelf, and counts it. */
export function tellShelved(visit: Visit, book: Book, sub: string, isbn?: string, isNew = true) {
  const title = shownTitle(book);
  celebrateAdd(visit, title);
  const last = { title, sub, bookId: book.id, isbn, wasNew: isNew };
  visit.put({ scanned: visit.get().scanned + 1, last });
}

/** Only a service that answers can refuse a book; without one it hears of the shelf later. */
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
  await guard(noteBefore(visit, [localId]));
  const isNew = (await guard(shelveOnService(bookId, isbn))) ?? chosen.isNew;
  await guard(bringHome(localId));
  const filed = await fileBook(visit, localId, place, isNew);
  void sync();
  const book = await guard(getBook(visit.idNow(localId)));
  if (!book || visit.closing) return;
  if (mode === 'checkin') {
    const { count: readCount } = await guard(getBookReadStats(book.id));
    await openCheckin(visit, book, { readCount, isNew, scanIsbn: isbn });
    return;
  }
  tellShelved(visit, book, shelvedLabel(filed), isbn, isNew);
  void offerWholeSet(visit, book.id, place);
}
