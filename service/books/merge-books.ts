import { nextRev, type Row, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';
import { getBook, makeKnown } from './catalogue';
import { noteFact } from './facts';
import { joinShelfRows, shelfRow } from './shelf';

/** A family's unidentified book turns out to be another one, which takes over all that it has. */
export function mergeBook(
  service: Service,
  familyId: string,
  fromId: string,
  intoId: string,
): void {
  const { db } = service;
  const from = getBook(db, fromId)!;
  makeKnown(db, familyId, intoId);
  const rows = db.all<Row>(
    'SELECT * FROM rows WHERE family_id = ? AND book_id = ?',
    familyId,
    fromId,
  );
  for (const row of rows) {
    // A book has one place on the shelf.
    const stays = row.tab === 'family_books' && shelfRow(db, familyId, intoId);
    const deleted = row.deleted === 1 || Boolean(stays);
    const values = { ...valuesOf(row), book_id: stays ? fromId : intoId };
    if (stays) joinShelfRows(service, familyId, stays, row);
    writeRow(service, familyId, row.tab, row.id, values, { deleted, hidden: row.hidden === 1 });
  }
  db.run('UPDATE book_aliases SET book_id = ? WHERE book_id = ?', intoId, fromId);
  const merged = 'UPDATE books SET merged_into = ?1 WHERE id = ?2 OR merged_into = ?2';
  db.run(merged, intoId, fromId);
  db.run('INSERT INTO book_tombstones VALUES (?, ?)', nextRev(db), fromId);

  notePrintedIsbn(service, familyId, intoId, from.isbn);
}

/** The family's copy carries a barcode that is not the catalogue's for this book. */
export function notePrintedIsbn(
  service: Service,
  familyId: string,
  bookId: string,
  isbn: string | null,
): void {
  const book = getBook(service.db, bookId);
  if (!isbn || !book || [book.isbn, book.printed_isbn].includes(isbn)) return;
  noteFact(service, familyId, { book_id: bookId, field: 'printed_isbn', value: isbn });
}
