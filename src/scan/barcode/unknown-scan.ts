import { type CapturedFrame } from '@/jobs/scan-pictures';
import { feelWarning } from '@/platform/haptics';
import { newId } from '@/store/db';
import { currentStrings } from '@/strings';

import { hideBanner, showBanner } from '../camera/tell';
import { type BatchPlace } from '../places/batch-place';
import { setCapture } from '../visit/capture';
import { addShot } from '../visit/queue';
import { type Visit } from '../visit/visit';

const UNKNOWN_BANNER_MS = 5000;

/** Leaves the barcodes for a photo that is to name this book. */
export function shootCoverFor(visit: Visit, placeholder: string | null): void {
  hideBanner(visit);
  setCapture(visit, 'cover');
  if (placeholder) visit.put({ placeholder });
}

/** Nobody knows the barcode: its book waits on a chip for its cover or its title. */
export function noteUnknownScan(
  visit: Visit,
  bookId: string,
  isbn: string,
  frame: CapturedFrame | null,
  place: BatchPlace | null,
): void {
  const { scan: t } = currentStrings();
  feelWarning();
  showBanner(visit, t.unknownBanner, UNKNOWN_BANNER_MS, {
    label: t.unknownBannerAction,
    onPress: () => shootCoverFor(visit, visit.idNow(bookId)),
  });
  const { shots, unknown } = visit.get();
  if (shots.some((shot) => shot.kind === 'scan' && shot.bookId === bookId)) return;
  visit.put({ unknown: unknown + 1 });
  addShot(visit, {
    id: newId(),
    kind: 'scan',
    status: 'unresolved',
    base64: frame?.base64 ?? '',
    uri: frame?.uri ?? null,
    bookId,
    isbn,
    place,
  });
}
