import { type PendingBook } from '@/api/wire/sync';

import {
  getBook,
  insertBook,
  isNameless,
  makeKnown,
  PENDING_TITLE,
  updateBook,
} from '../books/catalogue';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { startLookup } from '../books/identify/identify';
import { type FieldsOf } from '../core/fields';
import { type Service } from '../core/service';

/**
 * Gives a book that a phone created its place in the catalogue. Until somebody names it, a book
 * that the catalogue doesn't know belongs to its family alone.
 */
export function placeBook(service: Service, familyId: string, pending: FieldsOf<PendingBook>) {
  const { db } = service;
  const id = pending.cut('id', 64);
  const isbn = cleanIsbn(pending.cut('isbn', 40));
  const known = bookBehind(service, familyId, id);
  const names = {
    title: pending.cut('title', 300) || PENDING_TITLE,
    author: pending.cut('author', 300) || null,
    publisher: pending.cut('publisher', 300) || null,
  };
  const there = getBook(db, known);
  // The family has named it since, and an older copy of these data doesn't know.
  if (there?.family_id === familyId && isNameless(there) && !isNameless(names)) {
    updateBook(db, known, { ...names, ai_status: 'none', ai_error: null });
  }
  // Phones make up new ids: nobody turns a book that there is into another one.
  if (known !== id || there) return { id, isbn, bookId: known, ambiguous: false };

  const found = isbn ? booksByIsbn(service, familyId, isbn) : [];
  const book =
    found[0] ??
    insertBook(service, {
      family_id: familyId,
      isbn,
      ...names,
      meta_source: pending.cut('meta_source', 40) || null,
    });
  if (!found[0] && isNameless(book)) startLookup(service, book.id);
  db.run('INSERT INTO book_aliases VALUES (?, ?, ?, NULL)', familyId, id, book.id);
  makeKnown(db, familyId, book.id);
  return { id, isbn, bookId: book.id, ambiguous: found.length > 1 };
}
