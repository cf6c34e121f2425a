import { addTo } from '@/lib/groups';
import { matchesTokens, searchTokens } from '@/lib/search-tokens';
import { type AwayBook } from '@/store/away';

/** What went back on one day. */
export interface Trip {
  /** Empty when nobody noted it. */
  day: string;
  /** Newest first, as the trips are. */
  books: AwayBook[];
}

/** What the family has returned to the lender, or to nobody in particular. */
export const returnedTo = (away: AwayBook[], lenderId: string | null): AwayBook[] =>
  away.filter(({ away_reason, lender_id }) => away_reason === 'returned' && lender_id === lenderId);

/** A set that went back as a whole stands for its volumes. */
export function withoutVolumes(books: AwayBook[]): AwayBook[] {
  const ids = new Set(books.map(({ id }) => id));
  return books.filter(({ parent_id: set }) => !set || !ids.has(set));
}

/** Sets count only where there is nothing else. */
export const countEntries = (books: { kind: string }[]): number =>
  books.filter(({ kind }) => kind !== 'set').length || books.length;

export function tripsOf(books: AwayBook[], query: string): Trip[] {
  const tokens = searchTokens(query);
  const trips = new Map<string, AwayBook[]>();
  for (const book of books) {
    if (!matchesTokens(tokens, [book.title, book.author, book.series])) continue;
    addTo(trips, book.away_at?.slice(0, 10) ?? '', book);
  }
  return [...trips].map(([day, of]) => ({ day, books: of }));
}
