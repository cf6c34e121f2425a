import { addToShelf } from '@/api/scanning';
import { ensureOnShelf } from '@/store/shelf';

import { type BatchPlace } from '../places/batch-place';
import { offerWholeSet } from '../sets/offer';
import { noteBefore } from '../visit/take-back';
import { type Visit } from '../visit/visit';

/** Puts a book that was known by its cover on the shelf; the service may hear of it later. */
export async function shelveFound(
  visit: Visit,
  bookId: string,
  localId: string,
  place: BatchPlace | null,
): Promise<void> {
  await visit.guard(noteBefore(visit, [localId]));
  await visit.guard(addToShelf(bookId).catch(() => undefined));
  await visit.guard(ensureOnShelf(visit.idNow(localId)));
  void offerWholeSet(visit, localId, place);
}
