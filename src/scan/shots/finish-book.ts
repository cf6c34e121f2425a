import { leavesShelf } from '@/jobs/shelve-book';
import { type Book, getBook } from '@/store/books';
import { getBookReadStats } from '@/store/reading-stats';
import { sync } from '@/sync';

import { tellShelved } from '../barcode/shelved';
import { openCheckin } from '../checkin/open-checkin';
import { fileBook, type Filed, placeOf, shelvedLabel } from '../places/file-book';
import { finishIdentified } from '../visit/leave';
import { patchShot, wasLogged } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { keepCoverSample } from './cover-sample';
import { settlePlaceholder } from './placeholders';

export interface Finished {
  shot: ScanShot | null;
  placeholder: string | null;
  /** Resolves once the sheet in which the user has chosen is gone. */
  closed: Promise<void>;
  /** The placeholder itself has become this book, so it isn't retired. */
  keepsPlaceholder?: boolean;
  /** The barcode, if the name came from it: the page then offers to correct the book. */
  isbn?: string | null;
}

/** Settles the photo, the placeholder and the place of a book that is known now. */
export async function settleShot(
  visit: Visit,
  book: Book,
  { shot, placeholder, keepsPlaceholder = false }: Omit<Finished, 'closed'>,
): Promise<Filed> {
  void keepCoverSample(visit, shot, book.id);
  await settlePlaceholder(visit, shot, placeholder, book.id, { keep: keepsPlaceholder });
  const filed = await fileBook(visit, visit.idNow(book.id), placeOf(visit, shot));
  if (shot) patchShot(visit, shot.id, { status: 'done', deepBook: book, doneLabel: book.title });
  return filed;
}

/**
 * Does what comes next on this page: goes back to the book that was to be identified, opens the
 * check-in, or stays for the next book. True when the page is to say that the book was added.
 */
export async function goOnWith(
  visit: Visit,
  book: Book,
  { placeholder, closed }: Finished,
  isNew?: boolean,
): Promise<boolean> {
  const bookId = visit.idNow(book.id);
  if (visit.identifies) {
    await closed;
    await finishIdentified(visit, bookId);
    return false;
  }
  if (visit.get().mode !== 'checkin') return true;
  // A user who may only log readings has added nothing to the shelf.
  if (wasLogged(visit, bookId, placeholder)) return !(await visit.guard(leavesShelf(true)));
  const { count: readCount } = await visit.guard(getBookReadStats(bookId));
  await closed;
  const current = (await visit.guard(getBook(visit.idNow(bookId)))) ?? book;
  await openCheckin(visit, current, { readCount, isNew: isNew ?? readCount === 0 });
  return false;
}

/** Settles a book that the user has named by hand. If it was added, the page says so. */
export async function finishTyped(visit: Visit, book: Book, finished: Finished): Promise<void> {
  const filed = await settleShot(visit, book, finished);
  const isAdded = await goOnWith(visit, book, finished, true);
  void sync();
  if (!isAdded) return;
  const { placeholder, isbn } = finished;
  const current = { ...book, id: visit.idNow(book.id) };
  tellShelved(visit, current, shelvedLabel(filed), { isbn, placeholder });
}
