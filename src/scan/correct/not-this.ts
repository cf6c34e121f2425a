import { printedSuggestions } from '@/api/scanning';
import { type IsbnCandidate, pickFromLocal, pickFromServer } from '@/jobs/isbn-candidates';
import { type NotThisBook } from '@/jobs/scan-drafts';
import { leavesShelf } from '@/jobs/shelve-book';
import { isNamedAtHome } from '@/lib/book-title';
import { type Book, getBook } from '@/store/books';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { isOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';
import { serviceOffers } from '@/sync/service-offers';
import { overlayBusy } from '@/ui/overlay';

import { typeTitle } from '../barcode/unknown-scan';
import { hideBanner, whileBusy } from '../camera/tell';
import { type BatchPlace } from '../places/batch-place';
import { setCapture } from '../visit/capture';
import { openSheet } from '../visit/sheets';
import { takeScanBack } from '../visit/take-back';
import { inVisit, type Visit } from '../visit/visit';
import { keepBook } from './wrong-title';

const STEP_MS = 100;
const MOST_STEPS = 15;

interface NotThisOptions {
  /** The wrong book, if it was scanned just now; `wasNew` if that has added it to the shelf. */
  taken?: { bookId: string; wasNew: boolean };
  /** False when the user has already turned down the books with the scanned number. */
  offersPrinted?: boolean;
  place: BatchPlace | null;
}

const isSame = (one: NotThisBook, other: NotThisBook | null | undefined) =>
  one.bookId === other?.bookId && one.isbn === other.isbn;

async function otherBooks(
  { isbn, bookId }: NotThisBook,
  offersPrinted: boolean,
): Promise<IsbnCandidate[]> {
  const { printed, others } = await printedSuggestions(isbn, bookId).then(
    (answer) => ({
      printed: answer.rest.map(pickFromServer),
      others: answer.others.map(pickFromServer),
    }),
    async () => {
      const known = await findBooksByScannedIsbn(isbn).catch(() => []);
      return { printed: known.filter(({ id }) => id !== bookId).map(pickFromLocal), others: [] };
    },
  );
  return offersPrinted ? [...printed, ...others] : others;
}

/** Offers the other books that the barcode may mean, unless the user has already gone on. */
async function offerOthers(
  visit: Visit,
  notThis: NotThisBook,
  { offersPrinted = true, place }: NotThisOptions,
): Promise<void> {
  const candidates = await visit.guard(otherBooks(notThis, offersPrinted));
  if (candidates.length === 0) return;
  const isBusy = () => overlayBusy() || visit.get().busy !== null;
  for (let step = 0; step < MOST_STEPS && isBusy(); step += 1) {
    await new Promise((resolve) => setTimeout(resolve, STEP_MS));
  }
  const { shots, notThis: current } = visit.get();
  const isShot = shots.some((shot) => isSame(notThis, shot.notThis));
  if (visit.closing || isBusy() || isShot || !isSame(notThis, current)) return;
  const { isbn, mode, draftId } = notThis;
  openSheet(visit, 'sameIsbn', { isbn, candidates, mode, draftId, others: notThis, place });
}

/**
 * Finds the right book where the service reads no covers: the user picks one of the others that the
 * barcode may mean. If there are none, a grown-up types the title.
 */
async function nameRightBook(
  visit: Visit,
  notThis: NotThisBook,
  { offersPrinted = true, place }: NotThisOptions,
): Promise<void> {
  setCapture(visit, 'barcode');
  const looking = visit.guard(otherBooks(notThis, offersPrinted));
  const candidates = await whileBusy(visit, currentStrings().scan.busyQuery, looking);
  if (visit.closing) return;
  const { isbn, mode, draftId } = notThis;
  if (candidates.length > 0) {
    openSheet(visit, 'sameIsbn', { isbn, candidates, mode, draftId, others: notThis, place });
  } else if (!visit.get().access.isChild) typeTitle(visit, { notThis, place });
}

/**
 * Undoes the scan of the wrong book, if there was one. Then the next cover photo looks for the right
 * book or, where the service reads no covers, the user names it.
 */
async function findRightBook(
  visit: Visit,
  notThis: NotThisBook,
  options: NotThisOptions,
): Promise<void> {
  const { taken } = options;
  const book = await getBook(visit.idNow(notThis.bookId)).catch(() => null);
  if (taken && book) await takeBack(visit, book, taken.wasNew).catch(() => undefined);
  hideBanner(visit);
  if (!serviceOffers(notThis).readsPhotos) return nameRightBook(visit, notThis, options);
  visit.put({ notThis, notThisTitle: book?.title ?? null, capture: 'cover' });
  void offerOthers(visit, notThis, options).catch(() => undefined);
}

/**
 * Undoes the scan of the wrong book. If that has taken it off the shelf, the page says so, in case
 * the user goes no further.
 */
async function takeBack(visit: Visit, book: Book, wasNew: boolean): Promise<void> {
  // A user who may only log readings has put nothing on the shelf.
  if (await visit.guard(leavesShelf(visit.get().mode === 'checkin'))) return;
  await takeScanBack(visit, book.id, wasNew);
  if (await isOnShelf(visit.idNow(book.id))) return;
  visit.put({ last: { title: shownTitle(book), sub: currentStrings().scan.notThisGone } });
}

/**
 * The user says that a book is the wrong one. If it was scanned just now and the family has typed
 * its title, it may be the right book with a typing mistake, so the page asks first.
 */
export async function startNotThis(
  visit: Visit,
  notThis: NotThisBook,
  options: NotThisOptions,
): Promise<void> {
  const { taken, place } = options;
  const book = taken && (await getBook(visit.idNow(taken.bookId)).catch(() => null));
  if (!book || !isNamedAtHome(book) || visit.get().access.isChild) {
    return findRightBook(visit, notThis, options);
  }
  const { scan: t, setIsbn } = currentStrings();
  const { title } = book;
  const { wasNew } = taken;
  openSheet(visit, 'options', {
    title: setIsbn.notThisTitle(title),
    options: [
      {
        label: t.notThisMistyped,
        onPress: () => typeTitle(visit, { notThis, mistyped: { title, wasNew }, place }),
      },
      {
        label: t.notThisOther,
        onPress: () => void inVisit(visit, findRightBook(visit, notThis, options)),
      },
    ],
    onCancel: () => void inVisit(visit, keepBook(visit, notThis, wasNew)),
  });
}
