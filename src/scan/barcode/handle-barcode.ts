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
    visit.code.last = { isbn, at: Date.now() };
    proceedScan(visit, isbn).catch((error) => tellFailure(visit, error));
  });
}

/** One book code that the camera has read. */
export async function handleBarcode(visit: Visit, isbn: string): Promise<void> {
  const { code } = visit;
  const looksUp = visit.get().mode === 'read';
  const now = Date.now();
  const blocked = isBlocked(visit);
  // A book that lies under the camera while its sheet is open counts as seen. Otherwise it would be
  // scanned again as soon as the sheet closes.
  if (
    !looksUp &&
    code.last?.isbn === isbn &&
    (blocked || isRecent(code.last.at, SAME_CODE_MS, now))
  ) {
    code.last.at = now;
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
      code.last = { isbn, at: now };
      await shelveOrAsk(visit, isbn);
    }
  } catch (error) {
    tellFailure(visit, error);
  } finally {
    setTimeout(() => (code.locked = false), LOCK_MS);
  }
}

/**
 * Counts the last code as seen now. Call it after a pause, so that a book that still lies under the
 * camera is no new scan.
 */
export function keepSighting({ code }: Visit): void {
  if (code.last) code.last.at = Date.now();
}

/** Opens the book of a scanned share link, but only in the mode that looks books up. */
export function handleLink(visit: Visit, text: string): void {
  const target = visit.get().mode === 'read' ? parseShareLink(text) : null;
  if (target) void handleBarcode(visit, target.isbn);
}
