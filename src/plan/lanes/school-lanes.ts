import { type Book } from '@/store/books';
import { type ListSummary, listBookLists } from '@/store/book-lists';
import { listPlanPicks } from '@/store/plan-picks';

import { findNext } from '../list-parts/find-next';
import { type ListLane } from './list-lane';
import { loadListLanes } from './load-lanes';

/** How many lists are shown at first. */
const SHOWN = 3;

export interface SchoolLanes {
  lanes: ListLane[];
  lists: ListSummary[];
  /** The book to read for the child's first pick, and how many picks there are. */
  pin: { book: Book; count: number } | null;
  /**
   * The book to read for each list's next item, by the id of the item's book. For a set, it is one
   * of the volumes.
   */
  nextBooks: ReadonlyMap<string, Book>;
}

export async function loadSchoolLanes(childId: string | null): Promise<SchoolLanes> {
  const [lists, picks] = await Promise.all([listBookLists(), listPlanPicks(childId)]);
  const lanes = await loadListLanes(childId, lists);
  const [pinned, ...next] = await Promise.all([
    picks[0] ? findNext(picks[0].book_id, childId) : null,
    ...lanes.map((lane) => (lane.next ? findNext(lane.next.item.book_id, childId) : null)),
  ]);
  return {
    lanes,
    lists,
    pin: pinned ? { book: pinned, count: picks.length } : null,
    nextBooks: new Map(
      next.flatMap((book, at) => (book ? [[lanes[at]!.next!.item.book_id, book]] : [])),
    ),
  };
}

/**
 * The lists to show, and how many more there are. Of the lists that the child has completed, only
 * the first is shown.
 */
export function shownLanes(lanes: ListLane[], expanded: boolean) {
  const done = lanes.find((lane) => lane.complete);
  const open = lanes.filter((lane) => !lane.complete || lane === done);
  const rows = expanded ? open : open.slice(0, SHOWN);
  return { rows, more: open.length - rows.length };
}
