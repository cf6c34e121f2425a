/*
 * Finds the book behind a scanned code and opens it, without putting it on the shelf. The phone's
 * own books come first, and a named one that belongs to the family opens without a request.
 * Otherwise the service is asked, and its status decides between a choice of editions, the sheet
 * for an unknown book and the book's page. If the request fails, whatever the phone knows about
 * the code serves as the fallback.
 */
import { isQuotaRefusal } from '@/api/errors';
import { lookupBook } from '@/api/scanning';
import { watchAnalysis } from '@/jobs/analysis-watch';
import { pickFromLocal, pickFromServer } from '@/jobs/isbn-candidates';
import { captureScanFrame, dropWholePhoto } from '@/jobs/scan-pictures';
import { followName } from '@/jobs/scanned-isbn';
import { isUnidentified } from '@/lib/book-title';
import { ScopeLeft } from '@/lib/scope';
import { feelLightImpact, feelSuccess, feelWarning } from '@/platform/haptics';
import { getAwayState } from '@/store/away';
import { getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { saveScanShot } from '@/store/scan-shots';
import { bookOfCode, findBooksByScannedIsbn, type ScannedBook } from '@/store/scanned-books';
import { isWishlisted } from '@/store/wishlist';
import { currentStrings } from '@/strings';

import { tellFailure, whileBusy } from '../camera/tell';
import { landOnBook } from '../visit/leave';
import { openSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';

/**
 * A book that is away still belongs to the family. If that can't be read, the book counts as not
 * away, and the service is asked.
 */
const isOurs = async ({ id, on_shelf: onShelf }: ScannedBook) =>
  onShelf || (await getAwayState(id).catch(() => null)) !== null;

/** Opens the book behind a barcode; nothing is shelved. */
export async function lookUpScanned(visit: Visit, isbn: string): Promise<void> {
  const { lookup: t } = currentStrings();
  visit.put({ busy: t.busyQuery });
  // A failed read counts as no match, so trouble with the local store doesn't stop the look-up.
  const matches = await findBooksByScannedIsbn(isbn).catch((): ScannedBook[] => []);
  const known = await bookOfCode(isbn, matches).catch(() => null);
  if (known && !isUnidentified(known) && (await isOurs(known))) {
    // This path never gets to whileBusy, so it takes the busy text away itself.
    visit.put({ busy: null });
    feelSuccess();
    landOnBook(visit, known.id, isbn);
    return;
  }
  try {
    await askService(visit, isbn);
  } catch (error) {
    // These two errors are told as they are, even if the phone knows the book. Any other error
    // tries the local matches first: a choice if no single book is known, else the known book,
    // even a nameless one.
    if (error instanceof ScopeLeft || isQuotaRefusal(error)) tellFailure(visit, error);
    else if (matches.length > 0 && !known) {
      const candidates = matches.map(pickFromLocal);
      openSheet(visit, 'sameIsbn', { isbn, candidates, mode: 'read', place: null });
    } else if (known) landOnBook(visit, known.id);
    else tellFailure(visit, error);
  }
}

async function askService(visit: Visit, isbn: string): Promise<void> {
  const { guard } = visit;
  const { lookup: t } = currentStrings();
  // Taken before the request, while the book is still under the camera. It is only waited for
  // further down, if the book turns out to have no name.
  const picture = captureScanFrame(visit.views.camera());
  dropWholePhoto(picture);
  const answer = await whileBusy(visit, t.busyQuery, guard(lookupBook(isbn)));
  const { status, book: record, candidates = [], on_shelf: isOnShelf } = answer;
  if (status === 'ambiguous') {
    feelLightImpact();
    const books = candidates.map(pickFromServer);
    openSheet(visit, 'sameIsbn', { isbn, candidates: books, mode: 'read', place: null });
    return;
  }
  // The caller catches this like a failed request, so local matches can still help.
  if (!record) throw new Error(t.lookupFailed);
  const bookId = await guard(saveSharedBook(record));
  const isNameless = status === 'unknown' || status === 'identifying';
  const frame = isNameless ? await picture : null;
  if (frame) await guard(saveScanShot(bookId, frame.base64));
  if (status === 'unknown') {
    feelWarning();
    // The sheet gets the stored book, so the record has to be saved before this read.
    openSheet(visit, 'unknown', { book: await guard(getBook(bookId)), isbn });
    return;
  }
  feelLightImpact();
  if (status === 'identifying') followName(bookId, isbn);
  else if (status !== 'ready' && !isOnShelf && !(await isWishlisted(bookId))) {
    // Reached only by a book that has a name, is not ready and is neither on the shelf nor on the
    // wishlist. Nobody waits for the watch, so its failure must not surface.
    void watchAnalysis(bookId, record.title ?? '').catch(() => undefined);
  }
  landOnBook(visit, bookId, isbn);
}
