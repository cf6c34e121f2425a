import { addToShelf } from '@/api/scanning';
import { leavesShelf } from '@/jobs/shelve-book';
import { bringHome } from '@/store/set-shelving';
import { isOnShelf } from '@/store/shelf';

import { type BatchPlace } from '../places/batch-place';
import { offerWholeSet } from '../sets/offer';
import { noteBefore } from '../visit/take-back';
import { type Visit } from '../visit/visit';

/**
 * Shelves a book that was recognised by its cover. If the request to the service fails, a later
 * sync tells it that the book is at home.
 */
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

/**
 * Shelves a book whose title has just been read off its cover, unless it is on the shelf already.
 * The family may only have looked the book up before, or have given it away.
 */
export async function shelveNamed(
  visit: Visit,
  bookId: string,
  place: BatchPlace | null,
): Promise<void> {
  const isThere = await visit.guard(isOnShelf(visit.idNow(bookId)));
  const stays = await visit.guard(leavesShelf(visit.get().mode === 'checkin'));
  if (!isThere && !stays) await shelveFound(visit, bookId, bookId, place);
}
