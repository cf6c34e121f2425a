import { queueLookupAndWatch } from '@/jobs/identify-watch';
import { askWhichLater } from '@/jobs/scan-drafts';
import { captureScanFrame, type CapturedFrame, dropWholePhoto } from '@/jobs/scan-pictures';
import { resolveScannedIsbn, type ScanResolution } from '@/jobs/scanned-isbn';
import { endScan, leaveScan, noteScan, type WaitingScan } from '@/jobs/waiting-scans';
import { isUnidentified, setSizeFromTitle } from '@/lib/book-title';
import { ScopeLeft } from '@/lib/scope';
import { feelLightImpact, feelWarning } from '@/platform/haptics';
import { type Book, getBook } from '@/store/books';
import { getBookReadStats } from '@/store/reading-stats';
import { saveScanShot } from '@/store/scan-shots';
import { findBookByIsbn } from '@/store/scanned-books';
import { isWishlisted } from '@/store/wishlist';
import { currentStrings } from '@/strings';

import { showBanner, whileBusy } from '../camera/tell';
import { openCheckin } from '../checkin/open-checkin';
import { type BatchPlace } from '../places/batch-place';
import { fileBook, type Filed, idsOfPlace, placeNow, shelvedLabel } from '../places/file-book';
import { offerWholeSet } from '../sets/offer';
import { settleDraftReplacement } from '../shots/placeholders';
import { openSheet } from '../visit/sheets';
import { noteNewcomer, noteScanBefore } from '../visit/take-back';
import { type Visit } from '../visit/visit';
import { awaitName } from './late-names';
import { offerOtherWays } from './other-ways';
import { countUnknown, tellShelved } from './shelved';
import { namelessScan, noteUnknownScan } from './unknown-scan';

const SET_BANNER_MS = 4000;

type Frame = Promise<CapturedFrame | null>;

/** A picture of the book in hand, taken at once, unless the family knows the book. */
async function frameFor(visit: Visit, isbn: string): Promise<{ frame: Frame }> {
  const known = await findBookByIsbn(isbn);
  const isKnown = known && !isUnidentified(known);
  return { frame: isKnown ? Promise.resolve(null) : captureScanFrame(visit.views.camera()) };
}

/**
 * Files a scanned book, even if the page has closed in the meantime. Its picture is only kept if
 * the book has no name yet.
 */
async function settleScan(
  visit: Visit,
  { bookId, title, status, isNew }: ScanResolution,
  picture: Frame,
  place: BatchPlace | null,
): Promise<{ frame: CapturedFrame | null; filed: Filed }> {
  const { guard } = visit;
  await settleDraftReplacement(visit, bookId, title).catch(() => undefined);
  const isFound = status === 'resolved';
  if (isFound) dropWholePhoto(picture);
  const frame = isFound ? null : await picture;
  if (frame) await guard(saveScanShot(visit.idNow(bookId), frame.base64));
  return { frame, filed: await fileBook(visit, visit.idNow(bookId), place, isNew) };
}

/** Handles a scanned barcode in the modes that log readings or stock the shelf. */
export async function proceedScan(visit: Visit, isbn: string): Promise<void> {
  const { frame } = await visit.guard(frameFor(visit, isbn));
  if (visit.get().mode === 'checkin') return checkIn(visit, isbn, frame);

  feelLightImpact();
  const place = placeNow(visit);
  const noted = noteScan(isbn, place ? idsOfPlace(place) : []);
  visit.put({ pending: visit.get().pending + 1 });
  visit.chain = visit.chain
    .then(async () => takeStock(visit, await noted, frame, place))
    .finally(() => visit.put({ pending: Math.max(0, visit.get().pending - 1) }));
}

async function checkIn(visit: Visit, isbn: string, picture: Frame): Promise<void> {
  const { guard } = visit;
  const { scan: t } = currentStrings();
  try {
    const shelf = await noteScanBefore(visit, isbn);
    const found = await whileBusy(
      visit,
      t.busyQuery,
      guard(resolveScannedIsbn(isbn, { isToLog: true })),
    );
    if (found.status === 'ambiguous') {
      feelLightImpact();
      const candidates = found.candidates ?? [];
      openSheet(visit, 'sameIsbn', { isbn, candidates, mode: 'checkin', place: null });
      return;
    }
    const { frame } = await settleScan(visit, found, picture, null);
    const isUnknown = found.status === 'unknown';
    const bookId = visit.idNow(found.bookId);
    const scan = namelessScan(bookId, isbn, frame, null);
    if (isUnknown) noteUnknownScan(visit, scan);
    const book = await guard(getBook(bookId));
    if (!book) {
      if (!isUnknown) feelWarning();
      showBanner(visit, t.syncFailed);
      return;
    }
    noteNewcomer(visit, book.id, shelf);
    const { count: readCount } = await guard(getBookReadStats(book.id));
    await openCheckin(visit, book, { readCount, isNew: found.isNew, scanIsbn: isbn });
    if (!isUnknown && isUnidentified(book)) await awaitName(visit, scan);
  } catch (error) {
    offerOtherWays(visit, isbn, error);
  }
}

/** Shelves one scan of a batch. It never fails, since the next scans wait for its end. */
async function takeStock(
  visit: Visit,
  scan: WaitingScan,
  picture: Frame,
  place: BatchPlace | null,
): Promise<void> {
  const { guard } = visit;
  const { isbn } = scan;
  try {
    const shelf = await guard(noteScanBefore(visit, isbn));
    const found = await guard(resolveScannedIsbn(isbn));
    if (found.status === 'ambiguous') return await askWhichOne(visit, scan, found, place);

    const { frame, filed } = await settleScan(visit, found, picture, place);
    // The stored scan is deleted before the page shows the book and the user can undo the scan.
    // Otherwise the app could shelve the book again after a restart. If the book has yet to be put
    // at its place, the scan is kept until that is done.
    if (filed.landing) void filed.landing.then(() => endScan(scan));
    else await endScan(scan);
    const bookId = visit.idNow(found.bookId);
    const nameless = namelessScan(bookId, isbn, frame, place);
    if (found.status === 'unknown') {
      if (visit.closing) await queueLookupAndWatch(bookId, { isbn }).catch(() => undefined);
      else {
        countUnknown(visit, bookId);
        noteUnknownScan(visit, nameless);
      }
      return;
    }
    const book = visit.closing ? null : await guard(getBook(bookId));
    if (!book) return;
    const label = filed.from ? shelvedLabel(filed) : await stockLabel(book, found.isNew, filed);
    noteNewcomer(visit, book.id, shelf);
    tellShelved(visit, book, label, { isbn, isNew: found.isNew });
    if (isUnidentified(book)) await awaitName(visit, nameless);
    tellOneCode(visit, book);
    void offerWholeSet(visit, book.id, place);
  } catch (error) {
    if (visit.closing || error instanceof ScopeLeft) return leaveScan(scan);
    offerOtherWays(visit, isbn, error);
    await endScan(scan);
  }
}

/** One question at a time: the others wait in the inbox. */
async function askWhichOne(
  visit: Visit,
  scan: WaitingScan,
  { candidates = [] }: ScanResolution,
  place: BatchPlace | null,
): Promise<void> {
  const { isbn, places } = scan;
  if (visit.closing || visit.get().sheets.sameIsbn) {
    await askWhichLater(isbn, candidates, places);
    return endScan(scan);
  }
  feelLightImpact();
  openSheet(visit, 'sameIsbn', { isbn, candidates, mode: 'inventory', place, scan });
}

async function stockLabel(book: Book, isNew: boolean, { place }: Filed): Promise<string> {
  const { scan: t } = currentStrings();
  const label = async () => {
    if (book.kind === 'set') return isNew ? t.shelvedSet : t.alreadySet;
    if (!isNew) return t.already;
    return (await isWishlisted(book.id)) ? t.shelvedWish : t.shelved;
  };
  return [await label(), place?.name].filter(Boolean).join(' · ');
}

/** For a set, tells the user that one scan is enough for all its books. */
function tellOneCode(visit: Visit, { kind, title }: Book): void {
  const { scan: t } = currentStrings();
  const size = setSizeFromTitle(title);
  if (kind === 'set') {
    showBanner(visit, size ? t.setOneCode(size) : t.setOneCodeAny, SET_BANNER_MS);
  } else if (size) showBanner(visit, t.setOneCodeSoon(size), SET_BANNER_MS);
}
