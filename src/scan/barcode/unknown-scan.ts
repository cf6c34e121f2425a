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

/** Leaves the barcodes for a photo that is to name this book. */
export function shootCoverFor(visit: Visit, placeholder: string | null): void {
  hideBanner(visit);
  setCapture(visit, 'cover');
  if (placeholder) visit.put({ placeholder });
}

/** Asks for a title by hand, of a new book unless `of` says more. */
export function typeTitle(visit: Visit, of: Partial<Naming> = {}): void {
  hideBanner(visit);
  openSheet(visit, 'naming', { shotId: null, placeholderId: null, excluded: [], ...of });
}

const lastIsbn = ({ code }: Visit) => code.last?.isbn ?? null;

/** As long as a scanned book has no name, a typed title is its own. */
export function typeTitleInHand(visit: Visit, isbn = lastIsbn(visit)): void {
  const scan = scanOf(visit, { isbn });
  typeTitle(visit, scan ? { shotId: scan.id, placeholderId: scan.bookId } : { isbn });
}

/** Where nobody reads covers, they only tell the family's own books, and a new one is named by hand. */
export const coversTell = (visit: Visit): boolean =>
  serviceOffers().readsPhotos || visit.get().mode !== 'inventory';

/** The scanned book may have to be filed first: its photo would belong to no book. */
async function shootScanned(visit: Visit, isbn: string): Promise<void> {
  await whileBusy(visit, currentStrings().scan.busyQuery, visit.chain);
  const scan = scanOf(visit, { isbn });
  // Otherwise it has its name by now.
  if (scan && !visit.closing) shootCoverFor(visit, scan.bookId);
}

/**
 * Leads to a title or a cover where no barcode does. As long as the last scanned book has no name, only the
 * user knows whether that one is meant or the next, which may be in hand already.
 */
export function askWhichBook(visit: Visit): void {
  const { scan: t } = currentStrings();
  const isbn = lastIsbn(visit);
  const scan = scanOf(visit, { isbn });
  const isNameless = scan ? !isCoverRead(visit, scan.bookId) : visit.get().pending > 0;
  const nameOther = () => (coversTell(visit) ? shootCoverFor(visit, null) : typeTitle(visit));
  if (!isbn || !isNameless) return nameOther();
  const nameScanned = () => {
    if (serviceOffers().readsPhotos) void inVisit(visit, shootScanned(visit, isbn));
    else typeTitleInHand(visit, isbn);
  };
  openSheet(visit, 'options', {
    title: t.whichBook,
    options: [
      { label: t.whichScanned, sub: `ISBN ${isbn}`, onPress: nameScanned },
      { label: t.whichOther, onPress: nameOther },
    ],
  });
}

type Told = { text: string; action: BannerContent['action'] };

function unknownText(visit: Visit, bookId: string, shotId: string): Told {
  const { scan: t, byHand } = currentStrings();
  if (serviceOffers().readsPhotos) {
    const onPress = () => shootCoverFor(visit, visit.idNow(bookId));
    return { text: t.unknownBanner, action: { label: t.unknownBannerAction, bookId, onPress } };
  }
  // Children leave that to their parents.
  if (visit.get().access.isChild) return { text: byHand.unknownForChild, action: null };
  const onPress = () => typeTitle(visit, { shotId, placeholderId: visit.idNow(bookId) });
  return { text: byHand.unknown, action: { label: byHand.type, types: true, bookId, onPress } };
}

/** The book has its name, and the banner may ask for it still. */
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

/** Nobody knows the barcode: its book waits on a chip for its cover or its title. */
export function noteUnknownScan(visit: Visit, scan: ScanShot): void {
  const { shots, capture, last } = visit.get();
  const known = shots.find(({ kind, bookId }) => kind === 'scan' && bookId === scan.bookId);
  if (last?.bookId === scan.bookId) visit.put({ last: null });
  if (!known) visit.put({ shots: [...shots, scan] });
  // Meanwhile another book may be in hand, which the answer would be taken for.
  if (visit.code.last?.isbn !== scan.isbn || capture !== 'barcode') return;
  if (isCoverRead(visit, scan.bookId)) return;
  const { text, action } = unknownText(visit, scan.bookId!, (known ?? scan).id);
  feelWarning();
  showBanner(visit, text, UNKNOWN_BANNER_MS, action);
}
