import { isUnidentified } from '@/lib/book-title';
import { isRecent } from '@/lib/is-recent';
import { parseShareLink } from '@/lib/share-links';
import { feelWarning } from '@/platform/haptics';
import { findBookByIsbn } from '@/store/scanned-books';
import { currentStrings } from '@/strings';

import { hideBanner, tellFailure } from '../camera/tell';
import { isBookishCode, SAME_CODE_MS } from '../codes/codes';
import { isBlocked } from '../visit/sheets';
import { askGuarded } from '../visit/tell';
import { type Visit } from '../visit/visit';
import { lookUpScanned } from './look-up-scanned';
import { proceedScan } from './proceed-scan';

const LOCK_MS = 1600;

async function knowsBook(isbn: string): Promise<boolean> {
  const book = await findBookByIsbn(isbn);
  return book !== null && !isUnidentified(book);
}

async function shelveOrAsk(visit: Visit, isbn: string): Promise<void> {
  if (isBookishCode(isbn) || (await knowsBook(isbn))) return proceedScan(visit, isbn);
  const { scan: t, common } = currentStrings();
  feelWarning();
  // The lock doesn't wait for the answer: an open question keeps other codes out by itself.
  void askGuarded(visit, t.notBookTitle, t.notBookBody, [
    { label: common.cancel, answer: 'cancel', kind: 'cancel' },
    { label: t.notBookProceed, answer: 'proceed' },
  ]).then((answer) => {
    if (answer !== 'proceed') return;
    noteHandled(visit, isbn);
    proceedScan(visit, isbn).catch((error) => tellFailure(visit, error));
  });
}

/** One code that the user has typed, perhaps with a hand-held scanner. */
export function handleTyped(visit: Visit, isbn: string): Promise<void> {
  noteHandled(visit, isbn);
  return shelveOrAsk(visit, isbn).catch((error) => tellFailure(visit, error));
}

/** One book code that the camera has read. */
export async function handleBarcode(visit: Visit, isbn: string): Promise<void> {
  const { code } = visit;
  const looksUp = visit.get().mode === 'read';
  const now = Date.now();
  const blocked = isBlocked(visit);
  const known = code.handled.find((one) => one.isbn === isbn);
  // A book that lies under the camera while its sheet is open counts as seen. Otherwise it would be
  // scanned again as soon as the sheet closes.
  if (!looksUp && known && (blocked || isRecent(known.at, SAME_CODE_MS, now))) {
    known.at = now;
    return;
  }
  if (blocked) return;
  code.locked = true;
  // The banner's button is about the book that was in hand before.
  if (visit.get().banner?.action) hideBanner(visit);
  try {
    if (looksUp) {
      visit.put({ coverIsbn: null });
      await lookUpScanned(visit, isbn);
    } else {
      noteHandled(visit, isbn);
      await shelveOrAsk(visit, isbn);
    }
  } catch (error) {
    tellFailure(visit, error);
  } finally {
    setTimeout(() => (code.locked = false), LOCK_MS);
  }
}

/** Codes that may still be in view stay noted: two books can lie under the camera side by side. */
function noteHandled({ code }: Visit, isbn: string): void {
  const inView = code.handled.filter((one) => one.isbn !== isbn && isRecent(one.at, SAME_CODE_MS));
  code.handled = [...inView, { isbn, at: Date.now() }];
}

/**
 * Counts the handled codes as seen now. Call it after a pause, so that a book that still lies under
 * the camera is no new scan.
 */
export function keepSighting({ code }: Visit): void {
  for (const one of code.handled) one.at = Date.now();
}

/** Opens the book of a scanned share link, but only in the mode that looks books up. */
export function handleLink(visit: Visit, text: string): void {
  const target = visit.get().mode === 'read' ? parseShareLink(text) : null;
  if (target) void handleBarcode(visit, target.isbn);
}
