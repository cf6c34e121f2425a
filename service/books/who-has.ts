import { type Db } from '../core/database';
import { EVERYBODY } from '../core/rows';
import { type Service } from '../core/service';
import { type Book, getBook, updateBook } from './catalogue';
import { volumesOf } from './set-parts';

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

/**
 * A real book that nobody else has becomes the family's own, with its volumes, before it is changed: whoever
 * scans it later gets it as Open Library has it.
 */
export function takeAsOwn(service: Service, familyId: string, book: Book): Book {
  if (book.family_id || !isTheirs(service, familyId, book)) return book;
  for (const { id } of [book, ...volumesOf(service.db, familyId, book.id)]) {
    updateBook(service.db, id, { family_id: familyId });
  }
  return getBook(service.db, book.id)!;
}
