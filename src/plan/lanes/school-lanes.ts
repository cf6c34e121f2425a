import { type Book, getBook } from '@/store/books';
import { type ListSummary, listBookLists } from '@/store/book-lists';
import { listPlanPicks } from '@/store/plan-picks';

import { type ListLane } from './list-lane';
import { loadListLanes } from './load-lanes';

/** So many lists stand there at first. */
const SHOWN = 3;

export interface SchoolLanes {
  lanes: ListLane[];
  lists: ListSummary[];
  /** The first book that the family picked, and how many there are. */
  pin: { book: Book; count: number } | null;
  /** The next book of each list, by its id. */
  nextBooks: ReadonlyMap<string, Book>;
}

export const findBook = (id: string): Promise<Book | null> => getBook(id).catch(() => null);

export async function loadSchoolLanes(childId: string | null): Promise<SchoolLanes> {
  const [lists, picks] = await Promise.all([listBookLists(), listPlanPicks(childId)]);
  const lanes = await loadListLanes(childId, lists);
  const [pinned, ...next] = await Promise.all([
    picks[0] ? findBook(picks[0].book_id) : null,
    ...lanes.map((lane) => (lane.next ? findBook(lane.next.item.book_id) : null)),
  ]);
  return {
    lanes,
    lists,
    pin: pinned ? { book: pinned, count: picks.length } : null,
    nextBooks: new Map(next.flatMap((book) => (book ? [[book.id, book]] : []))),
  };
}

/** Lists that are read through make room, but for the first of them. */
export function shownLanes(lanes: ListLane[], expanded: boolean) {
  const done = lanes.find((lane) => lane.complete);
  const open = lanes.filter((lane) => !lane.complete || lane === done);
  const rows = expanded ? open : open.slice(0, SHOWN);
  return { rows, more: open.length - rows.length };
}
