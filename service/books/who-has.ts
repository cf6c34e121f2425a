import { type Db } from '../core/database';
import { EVERYBODY } from '../core/rows';
import { type Service } from '../core/service';
import { type Book } from './catalogue';
import { ownCopy } from './merge-books';

/** The families that have a book, also those that nobody is left in: their people may come back to it. */
export const familiesWith = (db: Db, bookId: string): string[] =>
  db
    .all<{ family_id: string }>(
      'SELECT family_id FROM known_books WHERE book_id = ? AND family_id <> ?',
      ...[bookId, EVERYBODY],
    )
    .map(({ family_id }) => family_id);

/** The service has made it up, and knows best. */
export const isInvented = ({ meta_source }: Book): boolean => meta_source === 'catalog';

/** Whether a family may say by itself what a book is: its own, or a real one that nobody else has. */
export const isTheirs = ({ db }: Service, familyId: string, book: Book): boolean =>
  book.family_id === familyId ||
  (book.family_id === null &&
    !isInvented(book) &&
    familiesWith(db, book.id).every((one) => one === familyId));

/** Before it is changed, a real book that nobody else has becomes the family's own. */
export const takeAsOwn = (service: Service, familyId: string, book: Book): Book =>
  book.family_id === null && isTheirs(service, familyId, book)
    ? ownCopy(service, familyId, book)
    : book;
