import { type Service } from '../../core/service';
import { type Book, updateBook } from '../catalogue';
import { cleanIsbn } from '../find-book';

/** Whether some family knows this book and another one with the same ISBN in thirteen digits. */
const TWIN = `SELECT 1 FROM books b JOIN known_books twin ON twin.book_id = b.id
  JOIN known_books own ON own.family_id = twin.family_id AND own.book_id = ?
  WHERE b.isbn = ? AND b.merged_into IS NULL`;

/**
 * Earlier versions stored some ISBNs in ten digits. No scan finds those books, since barcodes have
 * thirteen. So their ISBNs get thirteen digits here, unless a family that knows the book also knows
 * another one with the longer ISBN: each scan would then ask which of the two it was.
 */
export function lengthenIsbns({ db }: Service): void {
  const inTen = <Row extends { isbn: string | null }>(table: string) =>
    db
      .all<Row>(`SELECT * FROM ${table} WHERE length(isbn) = 10`)
      .map((row) => ({ ...row, whole: cleanIsbn(row.isbn!) }))
      .filter(({ isbn, whole }) => whole !== isbn);
  db.transaction(() => {
    for (const { id, whole } of inTen<Book>('books')) {
      if (!db.get(TWIN, id, whole)) updateBook(db, id, { isbn: whole });
    }
    for (const table of ['outside_books', 'outside_questions']) {
      const renamed = `UPDATE OR IGNORE ${table} SET isbn = ? WHERE isbn = ?`;
      for (const { isbn, whole } of inTen(table)) db.run(renamed, whole, isbn);
    }
  });
}
