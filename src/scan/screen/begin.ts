/*
 * Starts a visit from the parameters of the page: it shows the hints, lets the place question
 * begin, and then opens at most one task, a correction or a choice between books with the same
 * ISBN. For that choice `booksOf` supplies the candidates.
 */
import { lookupBook } from '@/api/scanning';
import { type IsbnCandidate, pickFromLocal, pickFromServer } from '@/jobs/isbn-candidates';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { currentStrings } from '@/strings';

import { showBanner } from '../camera/tell';
import { logsFor } from '../checkin/day-to-log';
import { startNotThis } from '../correct/not-this';
import { placeNow } from '../places/file-book';
import { askPlaceOnce } from '../visit/modes';
import { openSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';

const HINT_MS = 4000;

/**
 * An ambiguous answer gives its candidates, any other its one book or none; `on_shelf` comes
 * beside the book and is copied into it. If the lookup fails, the books stored on the phone are
 * used, and if that fails too, an empty list.
 */
async function booksOf(visit: Visit, isbn: string): Promise<IsbnCandidate[]> {
  try {
    const answer = await visit.guard(lookupBook(isbn));
    const { status, book, candidates = [], on_shelf } = answer;
    if (status === 'ambiguous') return candidates.map(pickFromServer);
    return book ? [pickFromServer({ ...book, on_shelf })] : [];
  } catch {
    return (await findBooksByScannedIsbn(isbn).catch(() => [])).map(pickFromLocal);
  }
}

/** Does what the page's address asks for. */
export async function beginVisit(visit: Visit): Promise<void> {
  const { notThis: bookId, isbn, pick, pickDraft, hint } = visit.params;
  const { lookup } = currentStrings();
  const { mode } = visit.get();
  const { backfill } = visit;
  if (hint === 'barcode') showBanner(visit, lookup.scanBarcodeHint, HINT_MS);
  if (backfill) showBanner(visit, logsFor(backfill), HINT_MS);
  void askPlaceOnce(visit);
  const draftId = pickDraft || null;
  // Taken before the lookup below, since the place may change while that is awaited.
  const place = placeNow(visit);
  if (bookId && isbn) {
    await startNotThis(visit, { bookId, isbn, mode, draftId }, { place });
  } else if (pick) {
    const candidates = await booksOf(visit, pick);
    if (candidates.length === 0 || visit.closing) return;
    openSheet(visit, 'sameIsbn', { isbn: pick, candidates, mode, draftId, place });
  }
}
