import { addToShelf } from '@/api/scanning';
import { leavesShelf } from '@/jobs/shelve-book';
import { bringHome } from '@/store/set-shelving';
import { isOnShelf } from '@/store/shelf';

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
  await visit.guard(bringHome(visit.idNow(localId)));
  void offerWholeSet(visit, localId, place);
}

/** A book that has just got its name may have been looked up only, or given away. */
export async function shelveNamed(
  visit: Visit,
  bookId: string,
  place: BatchPlace | null,
): Promise<void> {
  const isThere = await visit.guard(isOnShelf(visit.idNow(bookId)));
  const stays = await visit.guard(leavesShelf(visit.get().mode === 'checkin'));
  if (!isThere && !stays) await shelveFound(visit, bookId, bookId, place);
}
