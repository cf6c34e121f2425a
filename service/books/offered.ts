import { INVENTED, isInventedIsbn } from '@/lib/isbn';

import { ENTRIES } from '../catalogue/books';
import { unlistedEntries } from '../catalogue/unlisted-entries';
import { type Entry } from '../catalogue/entry';
import { type Service } from '../core/service';

/** All invented books: the catalogue's, and those that only a search outside the catalogue finds. */
export const EVERY_ENTRY: Entry[] = [...ENTRIES, ...unlistedEntries];

/** Whether the service offers invented books. A family's own service doesn't: it has real books alone. */
export const offersInvented = ({ dev }: Pick<Service, 'dev'>): boolean => dev;

/**
 * Whether the service acts as if it searched for this book, even if it can't: with an invented number,
 * the book is there to try that out.
 */
export const mayBeInvented = (
  service: Pick<Service, 'dev'>,
  { isbn }: { isbn: string | null },
): boolean => offersInvented(service) && isInventedIsbn(isbn);

/**
 * Whether a family tries the service out with invented books: it has, had or wishes for one that is
 * still offered.
 */
export const triesInvented = (service: Pick<Service, 'db' | 'dev'>, familyId: string): boolean =>
  offersInvented(service) &&
  Boolean(
    service.db.get(
      `SELECT 1 FROM books b CROSS JOIN rows r ON r.book_id = b.id AND r.family_id = ?
         AND r.tab IN ('family_books', 'wishlist')
       WHERE b.isbn GLOB '${INVENTED}*' LIMIT 1`,
      familyId,
    ),
  );

/**
 * The invented books, lists or news that may be offered: none on a family's own service. Whatever
 * finds them by title, cover or subject has to ask here first.
 */
export const offered = <T>(service: Pick<Service, 'dev'>, invented: T[]): T[] =>
  offersInvented(service) ? invented : [];
