import { type PendingBook } from '@/api/wire/sync';

import { type Book, insertBook, makeKnown, PENDING_TITLE } from '../books/catalogue';
import { isNameless, startLookup } from '../books/identify';
import { type FieldsOf } from '../core/fields';
import { type Service } from '../core/service';

export const cleanIsbn = (text: string) => text.replace(/[^0-9Xx]/g, '').toUpperCase() || null;

/** What a barcode may stand for: the book filed under it, and books that merely print it. */
export const booksByIsbn = ({ db }: Service, familyId: string, isbn: string) =>
  db.all<Book>(
    `SELECT * FROM books
     WHERE (isbn = ? OR printed_isbn = ? OR id IN (
         SELECT book_id FROM rows WHERE family_id = ? AND tab = 'family_book_facts' AND deleted = 0
           AND data ->> 'field' = 'printed_isbn' AND data ->> 'value' = ?))
       AND merged_into IS NULL AND (family_id IS NULL OR family_id = ?)
     ORDER BY isbn IS NULL, volume_no, title`,
    ...[isbn, isbn, familyId, isbn, familyId],
  );

/** The catalogue book behind an id that a phone made up while it was offline. */
export function bookBehind({ db }: Service, familyId: string, id: string): string {
  const alias = 'SELECT book_id FROM book_aliases WHERE family_id = ? AND client_id = ?';
  const found = db.get<{ book_id: string }>(alias, familyId, id)?.book_id ?? id;
  const merged = 'SELECT merged_into FROM books WHERE id = ? AND merged_into IS NOT NULL';
  return db.get<{ merged_into: string }>(merged, found)?.merged_into ?? found;
}

/**
 * Gives a book that a phone created its place in the catalogue. Until somebody names it, a book
 * that the catalogue doesn't know belongs to its family alone.
 */
export function placeBook(service: Service, familyId: string, pending: FieldsOf<PendingBook>) {
  const { db } = service;
  const id = pending.required('id', 64);
  const isbn = cleanIsbn(pending.text('isbn', 40));
  const known = bookBehind(service, familyId, id);
  if (known !== id) return { id, isbn, bookId: known, ambiguous: false };

  const found = isbn ? booksByIsbn(service, familyId, isbn) : [];
  const book =
    found[0] ??
    insertBook(service, {
      family_id: familyId,
      isbn,
      title: pending.text('title', 300) || PENDING_TITLE,
      author: pending.textOrNull('author', 300),
      publisher: pending.textOrNull('publisher', 300),
      meta_source: pending.textOrNull('meta_source', 40),
    });
  if (!found[0] && isNameless(book)) startLookup(service, book.id);
  db.run('INSERT INTO book_aliases VALUES (?, ?, ?)', familyId, id, book.id);
  makeKnown(db, familyId, book.id);
  return { id, isbn, bookId: book.id, ambiguous: found.length > 1 };
}
