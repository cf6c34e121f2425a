import { addTo } from '@/lib/groups';
import { matchesBook, searchTokens } from '@/lib/search-tokens';
import { type AwayBook } from '@/store/away';

/** What went back on one day. */
interface Trip {
  /** Empty when the day isn't known. */
  day: string;
  /** The book that was returned last comes first. */
  books: AwayBook[];
}

/** The books that the family has returned to this lender, or with null those without a lender. */
export const returnedTo = (away: AwayBook[], lenderId: string | null): AwayBook[] =>
  away.filter(({ away_reason, lender_id }) => away_reason === 'returned' && lender_id === lenderId);

/** Leaves out the volumes whose set is among the books, too: the set stands for them. */
export function withoutVolumes(books: AwayBook[]): AwayBook[] {
  const ids = new Set(books.map(({ id }) => id));
  return books.filter(({ parent_id: set }) => !set || !ids.has(set));
}

/** Counts single books: the volumes of a set instead of the set, unless there are only sets. */
export const countEntries = (books: { kind: string }[]): number =>
  books.filter(({ kind }) => kind !== 'set').length || books.length;

export function tripsOf(books: AwayBook[], query: string): Trip[] {
  const tokens = searchTokens(query);
  const trips = new Map<string, AwayBook[]>();
  for (const book of books) {
    if (!matchesBook(tokens, book)) continue;
    addTo(trips, book.away_at?.slice(0, 10) ?? '', book);
  }
  return [...trips].map(([day, of]) => ({ day, books: of }));
}
