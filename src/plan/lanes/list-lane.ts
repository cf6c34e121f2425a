import { type ListSummary } from '@/store/book-lists';
import { canAddWish, type ListItem } from '@/store/list-items';

import { countStates, type ListCounts } from '../list-parts/counts';

/** A book with its place in the list, counted from 1. */
interface NumberedItem {
  item: ListItem;
  n: number;
}

/** How far a child has come with a list that it follows. */
export interface ListLane {
  list: ListSummary;
  items: ListItem[];
  counts: ListCounts;
  /** The first book that is at home and still unread. */
  next: NumberedItem | null;
  firstMissing: NumberedItem | null;
  /** Missing books that nobody has wished for yet. */
  missingUnwished: number;
  onShelf: number;
  complete: boolean;
  completedAt: string | null;
}

export function laneOf(list: ListSummary, items: ListItem[]): ListLane {
  const counts = countStates(items);
  const firstIn = (state: string): NumberedItem | null => {
    const at = items.findIndex((item) => item.state === state);
    return at < 0 ? null : { item: items[at]!, n: at + 1 };
  };
  const complete = counts.total > 0 && counts.done === counts.total;
  const lastRead = items.map((item) => item.last_read ?? '').sort();
  return {
    list,
    items,
    counts,
    next: firstIn('have'),
    firstMissing: firstIn('missing'),
    missingUnwished: items.filter(canAddWish).length,
    onShelf: items.filter((item) => item.on_shelf).length,
    complete,
    completedAt: (complete && lastRead.at(-1)) || null,
  };
}

/**
 * The list's next book for a week's plan, apart from those in `planned`: the first unread one at
 * home, or if all are read, the one read longest ago.
 */
export function weeklyNext(items: ListItem[], planned: ReadonlySet<string>): ListItem | null {
  const pool = items.filter((item) => item.on_shelf && !planned.has(item.book_id));
  const unread = pool.find((item) => !item.has_read);
  if (unread) return unread;
  // Compares days without their times, as the service does when it chooses the list's next book.
  const readOn = (item: ListItem) => (item.last_read ?? '').slice(0, 10);
  return pool.reduce<ListItem | null>(
    (oldest, item) => (oldest && readOn(oldest) <= readOn(item) ? oldest : item),
    null,
  );
}

/** The next official list after this one: from the same source, for the next older children. */
export function nextOfficialList(list: ListSummary, lists: ListSummary[]): ListSummary | null {
  const from = list.age_min_months;
  if (list.kind !== 'official' || !list.origin || from === null) return null;
  const startsAt = (other: ListSummary) => other.age_min_months ?? -1;
  const later = lists.filter(
    (other) =>
      other.kind === 'official' &&
      other.id !== list.id &&
      other.origin === list.origin &&
      startsAt(other) > from,
  );
  return later.sort((a, b) => startsAt(a) - startsAt(b))[0] ?? null;
}
