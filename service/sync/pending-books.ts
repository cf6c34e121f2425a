import { type PendingBook } from '@/api/wire/sync';

import {
  type Book,
  getBook,
  insertBook,
  isInvented,
  isNameless,
  makeKnown,
  PENDING_TITLE,
  updateBook,
} from '../books/catalogue';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { startLookup } from '../books/identify/identify';
import { moveRows, ownCopy } from '../books/same-book/merge-books';
import { type FieldsOf } from '../core/fields';
import { nextRev, withoutEmpty } from '../core/rows';
import { type Service } from '../core/service';

/** What the family calls a real book holds for its own copy, which an older copy of these data may have lost. */
function calledSo(
  service: Service,
  familyId: string,
  book: Book,
  names: Pick<Book, 'title' | 'author' | 'publisher'>,
) {
  if (book.family_id || isInvented(book) || isNameless(names)) return book;
  const said = Object.entries(withoutEmpty(names)) as [keyof typeof names, string][];
  const isSame = said.every(([name, value]) => book[name] === value);
  return isSame ? book : ownCopy(service, familyId, book, Object.fromEntries(said));
}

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
  const book = found[0]
    ? calledSo(service, familyId, found[0], names)
    : insertBook(service, {
        family_id: familyId,
        isbn,
        ...names,
        meta_source: pending.cut('meta_source', 40) || null,
      });
  if (!found[0] && isNameless(book)) startLookup(service, book.id);
  db.run('INSERT INTO book_aliases VALUES (?, ?, ?, NULL)', familyId, id, book.id);
  makeKnown(db, familyId, book.id);
  // Where these data are an older copy, a phone has sent what it noted of the book before it sends that.
  moveRows(service, familyId, id, book.id);
  // Its phones may have let go of it for the one that they send.
  const again = 'UPDATE known_books SET rev = ? WHERE family_id = ? AND book_id = ?';
  db.run(again, nextRev(db), familyId, book.id);
  return { id, isbn, bookId: book.id, ambiguous: found.length > 1 };
}
