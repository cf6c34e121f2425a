import { isUnidentified } from '@/lib/book-title';
import { currentStrings } from '@/strings';

import { factsOfCopy } from './book-facts';
import { type Book, BOOK_COLUMNS, type BookRow, getBook, toBook } from './books';
import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { ensureOnShelf } from './shelf';

const BOOKS_ON_SHELF = `books b LEFT JOIN family_books fb ON fb.book_id = b.id AND fb.deleted = 0`;

export async function findBookByIsbn(isbn: string, tx?: Sql): Promise<Book | null> {
  const db = tx ?? (await getDb());
  const row = await db.getFirst<BookRow>(
    `SELECT ${BOOK_COLUMNS} FROM ${BOOKS_ON_SHELF} WHERE b.isbn = ?`,
    [isbn],
  );
  return row && toBook(row);
}

/** A book that a scanned code may mean. */
export interface ScannedBook extends Book {
  on_shelf: boolean;
}

/** The book whose ISBN this is comes first, then those on which the number is merely printed. */
export async function findBooksByScannedIsbn(code: string): Promise<ScannedBook[]> {
  const db = await getDb();
  const rows = await db.getAll<BookRow & { on_shelf: number; claimed: number }>(
    `WITH carriers AS (SELECT book_id FROM family_book_facts
       WHERE field = 'printed_isbn' AND value = ? AND deleted = 0)
     SELECT ${BOOK_COLUMNS}, fb.id IS NOT NULL AS on_shelf, EXISTS (SELECT 1 FROM carriers) AS claimed
     FROM ${BOOKS_ON_SHELF}
     WHERE b.id IN (
       SELECT id FROM books WHERE isbn = ?
       UNION SELECT id FROM books WHERE kind <> 'volume' AND printed_isbn = ?
       UNION SELECT book_id FROM carriers)
     ORDER BY b.isbn IS NOT ?, b.isbn IS NULL, b.title`,
    [code, code, code, code],
  );
  return rows.map((row) => ({
    ...toBook(row),
    isbn_shared: row.isbn_shared === 1 || row.claimed === 1,
    on_shelf: row.on_shelf === 1,
  }));
}

/** Whether the code certainly means one book. Otherwise the service may have to decide. */
export const scanIsbnIsUnique = (code: string, matches: ScannedBook[]): boolean =>
  matches.length === 1 && !matches[0]!.isbn_shared && matches[0]!.printed_isbn !== code;

/**
 * The one book that a scanned code means in this family, or null. If several books carry the code,
 * it means the only one on the shelf, provided that the family has taken all others off as
 * mistakes.
 */
export async function bookOfCode(
  code: string,
  matches: ScannedBook[],
): Promise<ScannedBook | null> {
  if (scanIsbnIsUnique(code, matches)) return matches[0]!;
  const [right, another] = matches.filter((book) => book.on_shelf);
  if (!right || another || matches.length === 1) return null;
  const db = await getDb();
  const mistaken = await db.getAll(
    `SELECT 1 FROM family_books WHERE deleted = 1 AND away_reason IS NULL
       AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(matches.map(({ id }) => id))],
  );
  return mistaken.length === matches.length - 1 ? right : null;
}

/** The ISBN on the family's own copy. */
export const scannedIsbnForBook = async (
  book: Pick<Book, 'id' | 'isbn' | 'printed_isbn'>,
): Promise<string | null> =>
  (await factsOfCopy(book.id)).get('printed_isbn') || book.printed_isbn || book.isbn || null;

interface LocalBookInput {
  isbn: string | null;
  title: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  meta_source?: string | null;
}

/** Makes a book on this phone; the next sync finds its place in the catalogue. */
export async function addLocalBook(
  book: LocalBookInput,
  { shelve = true } = {},
  tx?: Sql,
): Promise<Book> {
  return inTransaction(tx, async (db) => {
    const id = newId();
    await db.run(
      `INSERT INTO books (id, isbn, title, author, publisher, cover_url, meta_source, ai_status, pending)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, 1)`,
      [
        id,
        book.isbn,
        book.title,
        book.author ?? null,
        book.publisher ?? null,
        book.cover_url ?? null,
        book.meta_source ?? 'manual',
        // The service looks for the name of a nameless book as soon as a sync has sent the book.
        isUnidentified(book) ? 'pending' : 'none',
      ],
    );
    if (shelve) await ensureOnShelf(id, db);
    const made = await getBook(id, db);
    if (!made) throw new Error(currentStrings().errors.createBookFailed);
    return made;
  });
}
