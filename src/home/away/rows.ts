import { addTo } from '@/lib/groups';
import { matchesBook, type SearchToken } from '@/lib/search-tokens';
import { type AwayBook } from '@/store/away';
import { type UiStrings } from '@/strings';

export type AwayFilter = 'all' | AwayBook['away_reason'];

export type AwayListRow =
  | { type: 'book'; key: string; book: AwayBook }
  | { type: 'header' | 'intro'; key: string; text: string }
  | {
      type: 'lane';
      key: string;
      lenderId: string;
      name: string;
      count: number;
      last: string | null;
      books: AwayBook[];
    }
  | {
      type: 'place';
      key: string;
      /** Null for the books for which no lender is noted. */
      lenderId: string | null;
      name: string;
      meta: string;
      first: boolean;
      last: boolean;
    };

/** How many lenders are shown with the covers of their books; the others have a line each. */
const LANES = 3;

export interface AwayShelf {
  /** By the day they left or were last read elsewhere, the latest first. */
  books: AwayBook[];
  /** By set: the books that left the shelf together with it. */
  volumesBySet: ReadonlyMap<string, AwayBook[]>;
  /** How many books left for each reason. A set's volumes are counted, the set itself isn't. */
  counts: Record<AwayBook['away_reason'], number>;
  /** How many books each lender got back, counted in the same way; "" stands for no lender. */
  returnedTo: ReadonlyMap<string, number>;
}

function groupBy(books: AwayBook[], keyOf: (book: AwayBook) => string | null) {
  const groups = new Map<string, AwayBook[]>();
  for (const book of books) {
    const key = keyOf(book);
    if (key !== null) addTo(groups, key, book);
  }
  return groups;
}

/** The id of the book's lender, or "" if none is noted. */
const lenderOf = (book: AwayBook) => book.lender_id ?? '';

export function toAwayShelf(books: AwayBook[]): AwayShelf {
  const counts = { returned: 0, given: 0, lost: 0, elsewhere: 0 };
  const returnedTo = new Map<string, number>();
  for (const book of books.filter(({ kind }) => kind !== 'set')) {
    counts[book.away_reason] += 1;
    if (book.away_reason !== 'returned') continue;
    returnedTo.set(lenderOf(book), (returnedTo.get(lenderOf(book)) ?? 0) + 1);
  }
  const sets = new Map(books.flatMap((book) => (book.kind === 'set' ? [[book.id, book]] : [])));
  // A volume that left at another time than its set, or for another reason, gets a row of its own.
  const leftWith = ({ parent_id: id, away_at: at, away_reason: reason }: AwayBook) => {
    const set = sets.get(id ?? '');
    return set?.away_at === at && set.away_reason === reason ? id : null;
  };
  return { books, counts, returnedTo, volumesBySet: groupBy(books, leftWith) };
}

/** The books by lender: the latest return first, and the books without a lender last. */
const byLender = (books: AwayBook[]) =>
  [...groupBy(books, lenderOf)].sort(([a], [b]) => Number(a === '') - Number(b === ''));

const bookRow = (book: AwayBook): AwayListRow => ({ type: 'book', key: book.id, book });

/** The lenders that got books back: the latest ones with covers, then a line for each other one. */
export function lenderShelfRows(
  books: AwayBook[],
  away: AwayShelf,
  { lenderShelf, locationUnnamed, shortDate }: UiStrings,
): AwayListRow[] {
  const groups = byLender(books);
  const lenders = groups.filter(([id]) => id !== '').length;
  const facts = ([id, [first, ...others]]: [string, AwayBook[]]) => ({
    name: id ? first.lender_name || locationUnnamed : lenderShelf.unknown,
    count: Math.max(away.returnedTo.get(id) ?? 0, 1 + others.length),
    last: first.away_at ? shortDate(first.away_at) : null,
  });

  const rows: AwayListRow[] = [];
  if (lenders > 0) rows.push({ type: 'intro', key: 'intro', text: lenderShelf.intro(lenders) });
  const laneCount = Math.min(lenders, LANES);
  for (const group of groups.slice(0, laneCount)) {
    const [lenderId, laneBooks] = group;
    rows.push({
      type: 'lane',
      key: `lane:${lenderId}`,
      lenderId,
      books: laneBooks,
      ...facts(group),
    });
  }
  const places = groups.slice(laneCount);
  if (lenders > LANES) rows.push({ type: 'header', key: 'older', text: lenderShelf.olderTitle });
  places.forEach((group, at) => {
    const { name, count, last } = facts(group);
    rows.push({
      type: 'place',
      key: `place:${group[0] || 'none'}`,
      lenderId: group[0] || null,
      name,
      meta: lenderShelf.placeMeta(count, last),
      first: at === 0,
      last: at === places.length - 1,
    });
  });
  return rows;
}

export function awayRows(
  away: AwayShelf,
  filter: AwayFilter,
  tokens: SearchToken[],
  t: UiStrings,
): AwayListRow[] {
  const shown = away.books.filter((book) => {
    if (book.parent_id && away.volumesBySet.get(book.parent_id)?.includes(book)) return false;
    if (filter !== 'all' && book.away_reason !== filter) return false;
    return matchesBook(tokens, book, ...(away.volumesBySet.get(book.id) ?? []));
  });
  if (filter !== 'returned') return shown.map(bookRow);
  if (tokens.length === 0) return lenderShelfRows(shown, away, t);
  return byLender(shown).flatMap(([lender, books]) => {
    const { awayLenderGroup, awayLenderUnknown } = t.home;
    const text = lender ? awayLenderGroup(books[0].lender_name ?? '') : awayLenderUnknown;
    return [{ type: 'header', key: `h:${lender}`, text }, ...books.map(bookRow)];
  });
}
