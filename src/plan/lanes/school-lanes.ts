import { type Book, getBook } from '@/store/books';
import { type ListSummary, listBookLists } from '@/store/book-lists';
import { listPlanPicks } from '@/store/plan-picks';
import { getReadStatsFor } from '@/store/reading-stats';
import { listVolumes } from '@/store/sets';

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

export const findBook = (id: string): Promise<Book | null> => getBook(id).catch(() => null);

/**
 * A set is read volume by volume: with the first one at home that the child hasn't read, else with the
 * one read longest ago.
 */
async function findNext(id: string, childId: string | null): Promise<Book | null> {
  const book = await findBook(id);
  if (book?.kind !== 'set') return book;
  const volumes = await listVolumes(id);
  const reads = await getReadStatsFor(
    volumes.map((volume) => volume.id),
    childId,
  );
  const readOn = (volume: Book) => reads.get(volume.id)?.last.slice(0, 10) ?? '';
  const byReading = volumes.sort((a, b) => readOn(a).localeCompare(readOn(b)));
  return byReading[0] ?? book;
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
