import { listBookLists, type ListSummary } from '@/store/book-lists';
import { listFollowedListIds } from '@/store/list-follows';
import { listItemsOfLists } from '@/store/list-items';

import { laneOf, type ListLane } from './list-lane';

/**
 * The lists that a child follows, in the order in which its plan uses them. A caller that has
 * loaded all lists already passes them as `known`.
 */
export async function loadListLanes(
  childId: string | null,
  known?: readonly ListSummary[],
): Promise<ListLane[]> {
  const followed = childId ? await listFollowedListIds(childId) : [];
  if (followed.length === 0) return [];
  const lists = new Map((known ?? (await listBookLists())).map((list) => [list.id, list]));
  const items = await listItemsOfLists(followed, childId);
  return followed.flatMap((id) => {
    const list = lists.get(id);
    return list ? laneOf(list, items.get(id) ?? []) : [];
  });
}
