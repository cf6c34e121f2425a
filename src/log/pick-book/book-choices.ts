import { yesterday } from '@/lib/day';
import { formOfName, holds, searchForm, typedIsbn } from '@/lib/search-tokens';
import { datePlanDays } from '@/store/plan-days';
import { getLatestPlan } from '@/store/plans';
import { listShelfBooks } from '@/store/shelf-books';

export interface BookChoice {
  id: string;
  title: string;
  cover_url: string | null;
  /** When the book was last read, if that was lately. */
  read_at?: string;
}

/** The books on the shelf that can be read; a set is read volume by volume. */
interface ShelfChoices {
  books: (BookChoice & { isbn: string | null })[];
  setIds: ReadonlySet<string>;
}

interface BackfillChoices extends ShelfChoices {
  /** What was planned for yesterday, without the books that were read. */
  planned: BookChoice[];
}

const MOST_RECENT = 4;
const MOST_SHELVED = 6;
const MOST_FOUND = 8;

/** If a part of the list can't be loaded, the sheet is still of use without it. */
const orNone = <T>(work: Promise<T>, none: T): Promise<T> => work.catch(() => none);

export async function loadShelfChoices(): Promise<ShelfChoices> {
  const shelf = await orNone(listShelfBooks(), []);
  return {
    books: shelf
      .filter(({ kind }) => kind !== 'set')
      .map(({ id, title, cover_url, isbn }) => ({ id, title, cover_url, isbn })),
    setIds: new Set(shelf.filter(({ kind }) => kind === 'set').map(({ id }) => id)),
  };
}

export async function loadBackfillChoices(childId: string | null): Promise<BackfillChoices> {
  const [shelf, plan] = await Promise.all([
    loadShelfChoices(),
    orNone(getLatestPlan(childId), null),
  ]);
  const days = plan ? await orNone(datePlanDays(plan, childId), []) : [];
  const day = days.find(({ date }) => date === yesterday());
  const covers = new Map(shelf.books.map(({ id, cover_url }) => [id, cover_url]));
  const planned = (day?.books ?? [])
    .filter(
      ({ book_id: id }) =>
        !day!.readBookIds.has(id) && !day!.offShelfIds.has(id) && !shelf.setIds.has(id),
    )
    .map(({ book_id: id, title = '' }) => ({ id, title, cover_url: covers.get(id) ?? null }));
  return { ...shelf, planned };
}

const without = (books: BookChoice[], others: BookChoice[]): BookChoice[] => {
  const ids = new Set(others.map(({ id }) => id));
  return books.filter(({ id }) => !ids.has(id));
};

/** Finds books by their title, or by a barcode that somebody scans into the search. */
const matching = (
  books: BookChoice[],
  shelf: ShelfChoices['books'],
  query: string,
): BookChoice[] => {
  const scanned = typedIsbn(query);
  if (scanned) return shelf.filter(({ isbn }) => isbn === scanned);
  const wanted = searchForm(query.trim());
  return books.filter(({ title }) => holds(formOfName(title), wanted)).slice(0, MOST_FOUND);
};

/** Each book stands in one section only: planned, otherwise read lately, otherwise on the shelf. */
export function backfillSections(
  { books, setIds, planned }: BackfillChoices,
  recent: BookChoice[],
) {
  const read = without(recent, planned).filter(({ id }) => !setIds.has(id));
  const shown = read.slice(0, MOST_RECENT);
  return {
    recent: shown,
    planned,
    shelf: without(without(books, planned), shown).slice(0, MOST_SHELVED),
    find: (query: string) =>
      matching([...planned, ...read, ...without(without(books, planned), read)], books, query),
  };
}

export const manualChoices = (
  { books, setIds }: ShelfChoices,
  recent: BookChoice[],
  query: string,
): BookChoice[] =>
  matching(
    [...recent.filter(({ id }) => !setIds.has(id)), ...without(books, recent)],
    books,
    query,
  );
