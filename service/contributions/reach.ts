import { type ContributionKind } from '@/api/contributions';

import { getBook } from '../books/catalogue';
import { communityOf } from '../books/community';
import { copiesOf } from '../books/find-book';
import { type Contribution, counts } from '../books/ledger';
import { type Service } from '../core/service';

/** The contributions that bring a book in, so that other families can use it. */
const BRINGS_IN = new Set<ContributionKind>(['first_analysis', 'isbn_named']);
const DAY_MS = 86_400_000;
/** For so many days after a contribution, the number of families elsewhere that it reaches grows. */
const KNOWN_AFTER = 60;

/**
 * How many other families a contribution to a book has reached: those on this service that have the
 * book, and a number for families elsewhere that grows with the days since `at`.
 */
export function reachSince(service: Service, bookId: string, familyId: string, at: string): number {
  const { db, now } = service;
  const book = getBook(db, bookId);
  if (!book || book.family_id) return 0;
  const here = db.get<{ families: number }>(
    `SELECT COUNT(DISTINCT family_id) AS families FROM rows
     WHERE tab = 'family_books' AND deleted = 0 AND family_id <> ?2
       AND book_id IN (SELECT value FROM json_each(?1))`,
    JSON.stringify([bookId, ...copiesOf(service, [bookId])]),
    familyId,
  )!.families;
  const days = (now() - Date.parse(at.replace(' ', 'T'))) / DAY_MS;
  const elsewhere = Math.sqrt(communityOf(book).families ?? 0);
  return here + Math.floor(elsewhere * Math.min(1, Math.max(0, days) / KNOWN_AFTER));
}

export interface BookReach {
  bookId: string;
  families: number;
}

/** The books that these contributions brought in, the most used first. */
export function broughtIn(service: Service, contributions: Contribution[]): BookReach[] {
  const first = new Map<string, Contribution>();
  for (const one of contributions) {
    const { book_id: id, kind } = one;
    if (id && counts(one) && BRINGS_IN.has(kind) && !first.has(id)) first.set(id, one);
  }
  return [...first]
    .map(([bookId, { family_id: familyId, created_at: at }]) => ({
      bookId,
      families: reachSince(service, bookId, familyId, at),
    }))
    .sort((a, b) => b.families - a.families);
}

export const sumOf = (books: BookReach[]): number =>
  books.reduce((sum, { families }) => sum + families, 0);
