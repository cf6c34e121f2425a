import { type PendingBook } from '@/api/wire/sync';
import { PENDING_TITLE } from '@/lib/book-title';

import {
  type Book,
  getBook,
  insertBook,
  isInvented,
  isNameless,
  makeKnown,
  NAMES,
  updateBook,
} from '../books/catalogue';
import { lastSaid } from '../books/facts';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { startLookup } from '../books/identify/identify';
import { moveRows, noteSeenIsbn, ownCopy } from '../books/same-book/merge-books';
import { type Member } from '../core/callers';
import { type FieldsOf } from '../core/fields';
import { nextRev, withoutEmpty } from '../core/rows';
import { type Service } from '../core/service';

type Names = Pick<Book, (typeof NAMES)[number]> & Partial<Pick<Book, 'named_rev'>>;

/**
 * What a family calls a real book is kept in the family's own copy of the catalogue's entry, so that
 * other families don't get it. After a backup of the service was restored, each phone sends such
 * names again, and the newest counts.
 */
function calledSo(service: Service, familyId: string, book: Book, said: Names): Book {
  const { db } = service;
  if (isInvented(book) || isNameless(said)) return book;
  const told = withoutEmpty(said) as Partial<Book>;
  if (!book.family_id) {
    const isSame = NAMES.every((name) => !told[name] || book[name] === told[name]);
    return isSame ? book : ownCopy(service, familyId, book, told);
  }
  const isNews = (said.named_rev ?? 0) > (book.named_rev ?? 0);
  if (isNameless(book)) updateBook(db, book.id, { ...told, ai_status: 'none', ai_error: null });
  else if (isNews) updateBook(db, book.id, told);
  return getBook(db, book.id)!;
}

/**
 * Looks in the catalogue for a book that a phone has created, and adds it if it isn't there. An
 * added book belongs to its family alone, until the service has found its name.
 */
export function placeBook(
  service: Service,
  { userId, familyId }: Member,
  pending: FieldsOf<PendingBook>,
) {
  const { db } = service;
  const id = pending.cut('id', 64);
  const isbn = cleanIsbn(pending.cut('isbn', 40));
  const known = bookBehind(service, familyId, id);
  const seenRev = Number(pending.raw('rev')) || 0;
  const names = {
    title: pending.cut('title', 300) || PENDING_TITLE,
    author: pending.cut('author', 300) || null,
    publisher: pending.cut('publisher', 300) || null,
    ...(seenRev > 0 && { named_rev: seenRev }),
  };
  const there = getBook(db, known);
  if (there?.family_id === familyId) {
    calledSo(service, familyId, there, names);
    // After a backup of the service was restored, the book may lack its ISBN.
    if (isbn && !there.isbn) updateBook(db, there.id, { isbn });
  }
  // Phones make up new ids for their books. An id that exists already is left alone: otherwise
  // anybody could turn a book of the catalogue into another one.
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
  if (!found[0] && isNameless(book)) startLookup(service, book.id, userId);
  db.run(
    'INSERT INTO book_aliases (family_id, client_id, book_id, rev) VALUES (?, ?, ?, NULL)',
    familyId,
    id,
    book.id,
  );
  makeKnown(db, familyId, book.id);
  // After a backup of the service was restored, a phone may have sent readings or notes of a book
  // before the book itself. They move to the book that was found or made for it.
  moveRows(service, familyId, id, book.id);
  const scanned = lastSaid(service, familyId, book.id, 'scanned_isbn')?.value;
  noteSeenIsbn(service, familyId, book.id, cleanIsbn(scanned ?? ''));
  // Before a backup of the service was restored, the book that was found may have become the one
  // that the phone sends now. The family's phones deleted it then, so they get it again.
  const again = 'UPDATE known_books SET rev = ? WHERE family_id = ? AND book_id = ?';
  db.run(again, nextRev(db), familyId, book.id);
  return { id, isbn, bookId: book.id, ambiguous: found.length > 1 };
}
