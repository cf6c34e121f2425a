import { type IsbnCandidate } from '@/jobs/isbn-candidates';
import { askWhichLater } from '@/jobs/scan-drafts';
import { endScan } from '@/jobs/waiting-scans';
import { currentStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { typeTitle } from '../barcode/unknown-scan';
import { showBanner } from '../camera/tell';
import { setCapture } from '../visit/capture';
import { closeSheet } from '../visit/sheets';
import { type SameIsbnState } from '../visit/state';
import { type Visit } from '../visit/visit';
import { adoptLookup, pickSameIsbn } from './choose-book';
import { startNotThis } from './not-this';

const PARKED_MS = 3000;

/** Deletes the stored scan behind the question. Otherwise a restart would take it up again. */
const endQuestion = async ({ scan }: SameIsbnState) => void (scan && (await endScan(scan)));

/** The user has picked the book in hand. */
export async function chooseSameIsbn(visit: Visit, candidate: IsbnCandidate): Promise<void> {
  const state = visit.get().sheets.sameIsbn;
  if (!state) return;
  const { others: notThis, place } = state;
  if (notThis && !candidate.families) setCapture(visit, 'barcode');
  await closeSheet(visit, 'sameIsbn');
  if (notThis && candidate.families) {
    // Only other families have said that the barcode means this book. The service notes it for this
    // family too, or the next scan would find the wrong book again.
    const request = { title: candidate.title, book_id: candidate.id, source: 'search' };
    await adoptLookup(visit, request, { notThis, place });
  } else await pickSameIsbn(visit, candidate, state);
  await endQuestion(state);
}

/** No candidate is the book in hand: the user photographs its cover or types its title. */
export async function noneOfThese(visit: Visit): Promise<void> {
  const state = visit.get().sheets.sameIsbn;
  const first = state?.candidates[0];
  if (!state || (!state.others && !first)) return;
  const { isbn, mode, draftId = null, place, others } = state;
  await closeSheet(visit, 'sameIsbn');
  if (others) {
    if (!serviceOffers(others).readsPhotos) typeTitle(visit, { notThis: others, place });
    return;
  }
  const notThis = { bookId: first!.id, isbn, mode, draftId };
  await startNotThis(visit, notThis, { offersPrinted: false, place });
  await endQuestion(state);
}

/**
 * The user leaves the question open. If it came from a scan that was to shelve the book or log its
 * reading, the inbox asks again.
 */
export async function leaveSameIsbn(visit: Visit): Promise<void> {
  const state = visit.get().sheets.sameIsbn;
  if (!state) return;
  void closeSheet(visit, 'sameIsbn');
  const { isbn, mode, others, draftId, candidates, scan } = state;
  if (others || draftId || mode === 'read') return;
  const { childId } = visit.get();
  const intent = mode === 'checkin' && { intent: 'checkin' as const, childId, scanAt: Date.now() };
  const places = scan?.places ?? [];
  const isParked = await askWhichLater(isbn, candidates, places, intent || {}).catch(() => null);
  await endQuestion(state);
  if (isParked) showBanner(visit, currentStrings().scan.sameIsbnParked, PARKED_MS);
}
