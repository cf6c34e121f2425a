import { type Service } from '../core/service';
import { type Book, hereWithout } from './catalogue';

export { cleanIsbn } from '@/lib/isbn';

/**
 * The books that a barcode may stand for: those filed under it, and those that merely have it printed
 * on them. `refused` is left out: the user has said that this isn't the book.
 */
export const booksByIsbn = (
  { db }: Service,
  familyId: string,
  isbn: string,
  refused: string | null = null,
): Book[] =>
  db.all<Book>(
    `SELECT * FROM books
     WHERE ${hereWithout('?3')} AND books.id IS NOT ?3 AND (isbn = ?2 OR printed_isbn = ?2 OR id IN (
       SELECT book_id FROM rows INDEXED BY rows_printed_isbn
       WHERE family_id = ?1 AND tab = 'family_book_facts' AND deleted = 0
         AND data ->> 'field' = 'printed_isbn' AND data ->> 'value' = ?2))
     ORDER BY isbn IS NULL, volume_no, title`,
    ...[familyId, isbn, refused],
  );

/** Shared books on whose copies other families have found this number. `families` says how many. */
export const scannedByOthers = ({ db }: Service, familyId: string, isbn: string) =>
  db.all<Book & { families: number }>(
    `SELECT b.*, COUNT(DISTINCT r.family_id) AS families
     FROM rows r INDEXED BY rows_printed_isbn JOIN books b ON b.id = r.book_id
     WHERE r.tab = 'family_book_facts' AND r.deleted = 0 AND r.family_id <> ?
       AND r.data ->> 'field' = 'printed_isbn' AND r.data ->> 'value' = ?
       AND b.family_id IS NULL AND b.merged_into IS NULL
     GROUP BY b.id ORDER BY families DESC, b.title`,
    familyId,
    isbn,
  );

/**
 * All ids under which a family has known a book. What other families say of the book may stand under
 * an earlier id, such as the shared book's id from before this family got a copy of its own.
 */
export function idsOf({ db }: Service, familyId: string, bookId: string): string[] {
  const former = `SELECT client_id AS id FROM book_aliases
      WHERE family_id = ?1 AND book_id = ?2 AND rev IS NOT NULL
    UNION SELECT id FROM books WHERE merged_into = ?2 AND family_id = ?1`;
  return [bookId, ...db.all<{ id: string }>(former, familyId, bookId).map(({ id }) => id)];
}

/** The ids of the own copies that families have in place of these shared books. */
export const copiesOf = ({ db }: Service, ids: string[]): string[] =>
  db
    .all<{ id: string }>(
      `SELECT own.id FROM json_each(?) CROSS JOIN book_aliases a ON a.client_id = value
       JOIN books own ON own.id = a.book_id AND own.family_id = a.family_id
       WHERE a.rev IS NOT NULL`,
      JSON.stringify(ids),
    )
    .map(({ id }) => id);

/** The id of the book behind an id that a phone made up offline, or whose book was merged into another. */
export function bookBehind({ db }: Service, familyId: string, id: string): string {
  const alias = 'SELECT book_id FROM book_aliases WHERE family_id = ? AND client_id = ?';
  const found = db.get<{ book_id: string }>(alias, familyId, id)?.book_id ?? id;
  const merged = 'SELECT merged_into FROM books WHERE id = ? AND merged_into IS NOT NULL';
  return db.get<{ merged_into: string }>(merged, found)?.merged_into ?? found;
}
