import { type Service } from '../core/service';
import { type Book, updateBook } from './catalogue';
import { cleanIsbn } from './find-book';

/** In sight of a family that has the first one; for what is everybody's, of any family. */
const TWIN = `SELECT 1 FROM books WHERE isbn = ?1 AND merged_into IS NULL
  AND (family_id IS NULL OR ?2 IS NULL OR family_id = ?2)`;

/**
 * Earlier versions kept some numbers in ten digits, where nobody looks for them any more. A book whose
 * whole number another one has stays as it is: each scan would ask which of them it was.
 */
export function lengthenIsbns({ db }: Service): void {
  const inTen = <Row extends { isbn: string | null }>(table: string) =>
    db
      .all<Row>(`SELECT * FROM ${table} WHERE length(isbn) = 10`)
      .map((row) => ({ ...row, whole: cleanIsbn(row.isbn!) }))
      .filter(({ isbn, whole }) => whole !== isbn);
  db.transaction(() => {
    for (const { id, whole, family_id } of inTen<Book>('books')) {
      if (!db.get(TWIN, whole, family_id)) updateBook(db, id, { isbn: whole });
    }
    for (const table of ['outside_books', 'outside_questions']) {
      const renamed = `UPDATE OR IGNORE ${table} SET isbn = ? WHERE isbn = ?`;
      for (const { isbn, whole } of inTen(table)) db.run(renamed, whole, isbn);
    }
  });
}
