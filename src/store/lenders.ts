import { STANDING } from './book-places';
import { getDb, newId, type Sql } from './db';
import { WANTED } from './set-parts';
import {
  NEWEST_SHELVED,
  SHELF_COLUMNS,
  type ShelfBook,
  type ShelfBookRow,
  toShelfBook,
} from './shelf-books';

/** A library, or anybody else who lends books to the family. */
export interface Lender {
  id: string;
  name: string;
  /** How many books from this lender the family has now. */
  at_home: number;
  returned: number;
}

export async function listLenders(): Promise<Lender[]> {
  const db = await getDb();
  return db.getAll<Lender>(
    `WITH there AS (SELECT id FROM book_locations WHERE kind = 'lender' AND deleted = 0), ${STANDING}
     SELECT l.id, l.name, (SELECT COUNT(*) FROM standing WHERE place = l.id) AS at_home,
       (SELECT COUNT(*) FROM family_books fb JOIN books b ON b.id = fb.book_id AND b.kind <> 'set'
        WHERE fb.location_id = l.id AND fb.deleted = 1 AND fb.away_reason = 'returned') AS returned
     FROM book_locations l WHERE l.id IN there ORDER BY l.rowid DESC`,
  );
}

/** Finds a lender by the exact name, or makes one. */
export async function ensureLender(name: string): Promise<Pick<Lender, 'id' | 'name'>> {
  const trimmed = name.trim();
  return (await getDb()).withTransaction(async (tx) => {
    const known = await tx.getFirst<Pick<Lender, 'id' | 'name'>>(
      `SELECT id, name FROM book_locations WHERE kind = 'lender' AND deleted = 0 AND name = ?`,
      [trimmed],
    );
    if (known) return known;
    const made = { id: newId(), name: trimmed };
    await tx.run(`INSERT INTO book_locations (id, name, kind, dirty) VALUES (?, ?, 'lender', 1)`, [
      made.id,
      made.name,
    ]);
    return made;
  });
}

/** Makes a book from this lender the family's own; for a set, also its books from this lender. */
export async function makeOwn(bookId: string, lenderId: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `${WANTED} UPDATE family_books SET location_id = NULL, dirty = 1
     WHERE deleted = 0 AND location_id = ? AND book_id IN with_parts`,
    [JSON.stringify([bookId]), lenderId],
  );
}

/** The books on the shelf from this lender. Of a set borrowed whole, only the set is listed. */
export async function listBorrowedFrom(lenderId: string): Promise<ShelfBook[]> {
  const db = await getDb();
  const rows = await db.getAll<ShelfBookRow>(
    `SELECT ${SHELF_COLUMNS} FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0 AND fb.location_id = ? ORDER BY ${NEWEST_SHELVED}`,
    [lenderId],
  );
  const ids = new Set(rows.map((row) => row.id));
  return rows.map(toShelfBook).filter((book) => !book.parent_id || !ids.has(book.parent_id));
}
