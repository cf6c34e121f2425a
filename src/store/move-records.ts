import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { takeOffShelf, WANTED } from './shelf';

/**
 * Moves what a scan wrote from the book it was first taken for to the right one. When the scan had
 * shelved that book, it goes again, and a set with the volumes that came at the same moment: any
 * other was shelved by itself.
 */
export async function moveScanRecords(
  fromId: string,
  toId: string,
  logIds: string[],
  shelfWasNew: boolean,
  tx?: Sql,
): Promise<void> {
  await inTransaction(tx, async (db) => {
    await db.run(
      `UPDATE reading_logs SET book_id = ?, dirty = 1
       WHERE book_id = ? AND id IN (SELECT value FROM json_each(?))`,
      [toId, fromId, JSON.stringify(logIds)],
    );
    if (!shelfWasNew) return;
    const set = await db.getFirst<{ created_at: string | null }>(
      `SELECT fb.created_at FROM family_books fb JOIN books b ON b.id = fb.book_id
       WHERE fb.book_id = ? AND fb.deleted = 0 AND b.kind = 'set'`,
      [fromId],
    );
    await db.run(
      `UPDATE family_books SET deleted = 1, dirty = 1 WHERE book_id = ? AND deleted = 0`,
      [fromId],
    );
    if (!set) return;
    await db.run(
      `${WANTED} UPDATE family_books SET deleted = 1, dirty = 1
       WHERE deleted = 0 AND book_id IN filed AND created_at = ?`,
      [JSON.stringify([fromId]), set.created_at],
    );
  });
}

const moveRows = (db: Sql, table: string, change: string, fromId: string, toId: string) =>
  db.run(`UPDATE ${table} SET book_id = ?${change} WHERE book_id = ?`, [toId, fromId]);

export async function moveBookNotesAndVocab(fromId: string, toId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    for (const table of ['family_notes', 'family_vocab']) {
      await moveRows(db, table, ', dirty = 1', fromId, toId);
    }
  });
}

export async function moveBookRefs(fromId: string, toId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    for (const table of ['wishlist', 'plan_picks', 'book_list_items']) {
      await moveRows(db, table, ', dirty = 1', fromId, toId);
    }
    await moveRows(db, 'family_book_facts', '', fromId, toId);
  });
}

export async function listReadingLogIdsForBook(bookId: string, tx?: Sql): Promise<string[]> {
  const db = tx ?? (await getDb());
  const rows = await db.getAll<{ id: string }>(
    `SELECT id FROM reading_logs WHERE book_id = ? AND deleted = 0`,
    [bookId],
  );
  return rows.map((row) => row.id);
}

/** Removes a book with its readings, and a set with those of the volumes that the family keeps in it. */
export async function removeFromShelf(bookId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    await takeOffShelf(bookId, db);
    await db.run(
      `${WANTED} UPDATE reading_logs SET deleted = 1, dirty = 1
       WHERE deleted = 0 AND (book_id IN wanted OR book_id IN (
         SELECT b.id FROM books b LEFT JOIN family_books fb ON fb.book_id = b.id
         WHERE b.parent_id IN wanted AND (fb.set_id IS NULL OR fb.set_id IN wanted)))`,
      [JSON.stringify([bookId])],
    );
  });
}
