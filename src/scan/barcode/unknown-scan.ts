import { type CapturedFrame } from '@/jobs/scan-pictures';
import { feelWarning } from '@/platform/haptics';
import { newId } from '@/store/db';
import { currentStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { type BannerContent } from '../camera/scan-banner';
import { hideBanner, showBanner, whileBusy } from '../camera/tell';
import { type BatchPlace } from '../places/batch-place';
import { setCapture } from '../visit/capture';
import { isCoverRead, scanOf } from '../visit/queue';
import { openSheet } from '../visit/sheets';
import { makeShot, type ScanShot } from '../visit/shot';
import { type Naming } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';

const UNKNOWN_BANNER_MS = 5000;

/**
 * Changes from barcodes to covers. The next photo is meant to identify `placeholder`, if there is
 * one.
 */
export function shootCoverFor(visit: Visit, placeholder: string | null): void {
  hideBanner(visit);
  setCapture(visit, 'cover');
  if (placeholder) visit.put({ placeholder });
}

/** Asks the user to type a title: for a new book, unless `of` says for which one. */
export function typeTitle(visit: Visit, of: Partial<Naming> = {}): void {
  hideBanner(visit);
  openSheet(visit, 'naming', { shotId: null, placeholderId: null, excluded: [], ...of });
}

const lastIsbn = ({ code }: Visit) => code.handled.at(-1)?.isbn ?? null;

/** Asks the user to type the title of the scanned book, which has no name yet. */
export function typeTitleInHand(visit: Visit, isbn = lastIsbn(visit)): void {
  const scan = scanOf(visit, { isbn });
  typeTitle(visit, scan ? { shotId: scan.id, placeholderId: scan.bookId } : { isbn });
}

/**
 * Whether a cover photo can help. Where the service reads no covers, they are only compared with
 * those at home, which is no help in putting new books on the shelf. A component passes on the state
 * and the offers that it follows. Otherwise it would go on showing the first answer.
 */
export const coversTell = (
  visit: Visit,
  { mode } = visit.get(),
  { readsPhotos } = serviceOffers(),
): boolean => readsPhotos || (visit.hasCovers && mode !== 'inventory');

/**
 * Lets the user photograph the scanned book's cover, once the scan is filed. Before that, the photo
 * would belong to no book.
 */
async function shootScanned(visit: Visit, isbn: string): Promise<void> {
  await whileBusy(visit, currentStrings().scan.busyQuery, visit.chain);
  const scan = scanOf(visit, { isbn });
  // If no such scan is left, the book has got its name in the meantime.
  if (scan && !visit.closing) shootCoverFor(visit, scan.bookId);
}

/** Asks which book is meant: the one with this ISBN, or the next, which may be in hand already. */
export function askWhich(
  visit: Visit,
  isbn: string,
  nameScanned: () => void,
  nameOther: () => void,
): void {
  const { scan: t } = currentStrings();
  openSheet(visit, 'options', {
    title: t.whichBook,
    options: [
      { label: t.whichScanned, sub: `ISBN ${isbn}`, onPress: nameScanned },
      { label: t.whichOther, onPress: nameOther },
    ],
  });
}

/**
 * Lets the user photograph a book's cover or type its title instead of scanning its barcode. If the
 * last scanned book has no name yet, the page first asks whether that one is meant.
 */
export function askWhichBook(visit: Visit): void {
  const isbn = lastIsbn(visit);
  const scan = scanOf(visit, { isbn });
  const isNameless = scan ? !isCoverRead(visit, scan.bookId) : visit.get().pending > 0;
  const nameOther = () => (coversTell(visit) ? shootCoverFor(visit, null) : typeTitle(visit));
  if (!isbn || !isNameless) return nameOther();
  const nameScanned = () => {
    if (serviceOffers({ isbn }).readsPhotos) void inVisit(visit, shootScanned(visit, isbn));
    else typeTitleInHand(visit, isbn);
  };
  askWhich(visit, isbn, nameScanned, nameOther);
}

type Told = { text: string; action: BannerContent['action'] };

function unknownText(visit: Visit, bookId: string, { id, isbn }: ScanShot): Told {
  const { scan: t, byHand } = currentStrings();
  if (serviceOffers({ isbn }).readsPhotos) {
    const onPress = () => shootCoverFor(visit, visit.idNow(bookId));
    return { text: t.unknownBanner, action: { label: t.unknownBannerAction, bookId, onPress } };
  }
  // Children leave typing a title to their parents.
  if (visit.get().access.isChild) return { text: byHand.unknownForChild, action: null };
  const onPress = () => typeTitle(visit, { shotId: id, placeholderId: visit.idNow(bookId) });
  return { text: byHand.unknown, action: { label: byHand.type, types: true, bookId, onPress } };
}

/** Hides a banner that still asks for the name of this book, which has one now. */
export function endQuestion(visit: Visit, bookId: string): void {
  if (visit.get().banner?.action?.bookId === bookId) hideBanner(visit);
}

/** A barcode whose book has no name, with the picture that was taken of it. */
export const namelessScan = (
  bookId: string,
  isbn: string,
  frame: CapturedFrame | null,
  place: BatchPlace | null,
): ScanShot =>
  makeShot({ id: newId(), kind: 'scan', status: 'unresolved', ...frame, bookId, isbn, place });

/** The barcode's book was not found: a card on the page waits for its cover or its title. */
export function noteUnknownScan(visit: Visit, scan: ScanShot): void {
  const { shots, capture, last } = visit.get();
  const known = shots.find(({ kind, bookId }) => kind === 'scan' && bookId === scan.bookId);
  if (last?.bookId === scan.bookId) visit.put({ last: null });
  if (!known) visit.put({ shots: [...shots, scan] });
  // By now another book may be in hand, and the banner would seem to be about that one.
  if (lastIsbn(visit) !== scan.isbn || capture !== 'barcode') return;
  if (isCoverRead(visit, scan.bookId)) return;
  const { text, action } = unknownText(visit, scan.bookId!, known ?? scan);
  feelWarning();
  showBanner(visit, text, UNKNOWN_BANNER_MS, action);
}
