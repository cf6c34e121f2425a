import { type Service } from '../../core/service';
import { type Book, getBook, updateBook } from '../catalogue';
import { mergeBook } from '../merge-books';
import { isNumber, mayShareAuthor } from '../same-title';

/** Asked with each book that comes home: an index of their own holds them. */
const TAKEN = `SELECT * FROM books INDEXED BY books_searched
  WHERE family_id = ? AND id <> ? AND merged_into IS NULL AND meta_source = 'openlibrary-search'
    AND kind <> 'volume'`;

/**
 * A search names any one edition of a book. The family's own copy, once it is known, takes the place of
 * that one, and all that was noted of it.
 */
export function replaceAnyEdition(service: Service, familyId: string, bookId: string): void {
  const { db } = service;
  const own = getBook(db, bookId)!;
  if (isNumber(own.title)) return;
  for (const other of db.all<Book>(TAKEN, familyId, bookId)) {
    if (other.title_key !== own.title_key || !mayShareAuthor(other, own)) continue;
    // Nobody has seen its number on a book.
    updateBook(db, other.id, { isbn: null });
    mergeBook(service, familyId, other.id, bookId);
  }
}

const FOUND = `SELECT * FROM books WHERE isbn = ? AND id <> ? AND family_id IS NOT NULL
  AND merged_into IS NULL AND meta_source = 'openlibrary-search' AND kind <> 'volume'`;

/** A book that is everybody's now takes the place of what families had found by a search under its number. */
export function replaceFound(service: Service, bookId: string): void {
  const { isbn } = getBook(service.db, bookId)!;
  for (const { id, family_id } of service.db.all<Book>(FOUND, isbn, bookId)) {
    mergeBook(service, family_id!, id, bookId);
  }
}
