import { type Book } from '@/store/books';
import { type ListSummary, listBookLists } from '@/store/book-lists';
import { listPlanPicks } from '@/store/plan-picks';

import { findNext } from '../list-parts/find-next';
import { type ListLane } from './list-lane';
import { loadListLanes } from './load-lanes';

/** So many lists stand there at first. */
const SHOWN = 3;

export interface SchoolLanes {
  lanes: ListLane[];
  lists: ListSummary[];
  /** The first book that the family picked, and how many there are. */
  pin: { book: Book; count: number } | null;
  /** What is to be read for the next item of each list, by the item's book. */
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

/** Lists that are read through make room, but for the first of them. */
export function shownLanes(lanes: ListLane[], expanded: boolean) {
  const done = lanes.find((lane) => lane.complete);
  const open = lanes.filter((lane) => !lane.complete || lane === done);
  const rows = expanded ? open : open.slice(0, SHOWN);
  return { rows, more: open.length - rows.length };
}
