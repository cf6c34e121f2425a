import { localDateTime } from '@/lib/day';

import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { WANTED } from './set-parts';
import { takeOffShelf } from './shelf';

/** What a family writes down under a book besides its readings. */
const NOTED = ['family_notes', 'family_vocab', 'plan_picks'];

export async function listNotedIds(bookId: string): Promise<string[]> {
  const db = await getDb();
  const each = NOTED.map((table) => `SELECT id FROM ${table} WHERE book_id = ?1 AND deleted = 0`);
  const rows = await db.getAll<{ id: string }>(each.join(' UNION ALL '), [bookId]);
  return rows.map((row) => row.id);
}

/** The ids of a book's readings, notes and words from `since` on, and of its picks for a plan. */
export async function listWrittenSince(bookId: string, since: string, tx: Sql): Promise<string[]> {
  const rows = await tx.getAll<{ id: string }>(
    `SELECT id FROM reading_logs
       WHERE book_id = ?1 AND deleted = 0 AND COALESCE(logged_at, read_at) >= ?2
     UNION ALL SELECT id FROM family_notes WHERE book_id = ?1 AND deleted = 0 AND created_at >= ?2
     UNION ALL SELECT id FROM family_vocab WHERE book_id = ?1 AND deleted = 0 AND created_at >= ?2
     UNION ALL SELECT id FROM plan_picks WHERE book_id = ?1 AND deleted = 0`,
    [bookId, since],
  );
  return rows.map((row) => row.id);
}

/**
 * The same since the book came onto the shelf. What was written before belongs to readings
 * elsewhere, not to this copy.
 */
export async function listWrittenAtHome(bookId: string): Promise<string[]> {
  const db = await getDb();
  // One day earlier, to be safe: for scanned books, `created_at` comes from the service's clock,
  // which may be in another time zone.
  const row = await db.getFirst<{ since: string | null }>(
    `SELECT datetime(created_at, '-1 day') AS since FROM family_books WHERE book_id = ?`,
    [bookId],
  );
  return listWrittenSince(bookId, row?.since ?? '', db);
}

/**
 * A scanned book turns out to be another one. Moves what the scan has written to the right book. If
 * the scan had put the wrong book on the shelf (`shelfWasNew`), that book leaves the shelf again,
 * and the right one gets its place. With a wrong set, only those volumes leave that came at the
 * same moment; any others were shelved by themselves.
 */
export async function moveScanRecords(
  fromId: string,
  toId: string,
  recordIds: string[],
  shelfWasNew: boolean,
  tx?: Sql,
): Promise<void> {
  await inTransaction(tx, async (db) => {
    for (const table of ['reading_logs', ...NOTED]) {
      await db.run(
        `UPDATE ${table} SET book_id = ?, dirty = 1
         WHERE book_id = ? AND id IN (SELECT value FROM json_each(?))`,
        [toId, fromId, JSON.stringify(recordIds)],
      );
    }
    if (!shelfWasNew) return;
    await takePlace(db, fromId, toId);
    const set = await db.getFirst<{ created_at: string | null }>(
      `SELECT fb.created_at FROM family_books fb JOIN books b ON b.id = fb.book_id
       WHERE fb.book_id = ? AND fb.deleted = 0 AND b.kind = 'set'`,
      [fromId],
    );
    // The set and its volumes get the same moment, by which they come back together if the family
    // really gets the set one day.
    const now = localDateTime();
    await db.run(
      `UPDATE family_books SET deleted = 1, away_at = ?, dirty = 1 WHERE book_id = ? AND deleted = 0`,
      [now, fromId],
    );
    if (!set) return;
    await db.run(
      `${WANTED} UPDATE family_books SET deleted = 1, away_at = ?, dirty = 1
       WHERE deleted = 0 AND book_id IN filed AND created_at = ? AND book_id <> ?`,
      [JSON.stringify([fromId]), now, set.created_at, toId],
    );
  });
}

/** Puts the right book where the wrong one stands, unless it has a place of its own. */
const takePlace = (db: Sql, fromId: string, toId: string) =>
  db.run(
    `UPDATE family_books SET location_id = taken.location_id, dirty = 1
     FROM (SELECT location_id FROM family_books WHERE book_id = ? AND deleted = 0) taken
     WHERE book_id = ? AND deleted = 0 AND family_books.location_id IS NULL
       AND taken.location_id IS NOT NULL`,
    [fromId, toId],
  );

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

/**
 * Gives a typed book the barcode that was scanned from it, so that the next scan finds the book.
 * Does nothing once the service knows one of the two books.
 */
export async function moveBarcode(fromId: string, toId: string, tx: Sql): Promise<void> {
  const scanned = await tx.getFirst<{ isbn: string; title: string }>(
    `SELECT scanned.isbn, typed.title FROM books scanned JOIN books typed ON typed.id = ?
     WHERE scanned.id = ? AND scanned.isbn IS NOT NULL AND scanned.pending = 1
       AND typed.isbn IS NULL AND typed.pending = 1`,
    [toId, fromId],
  );
  if (!scanned) return;
  // The scanned book is still sent with the next sync, without its barcode. If it had no name
  // either, an older version of the service would confuse it with other nameless books.
  await tx.run(`UPDATE books SET isbn = NULL, title = ? WHERE id = ?`, [scanned.title, fromId]);
  await tx.run(`UPDATE books SET isbn = ? WHERE id = ?`, [scanned.isbn, toId]);
}

export async function listReadingLogIdsForBook(bookId: string, tx?: Sql): Promise<string[]> {
  const db = tx ?? (await getDb());
  const rows = await db.getAll<{ id: string }>(
    `SELECT id FROM reading_logs WHERE book_id = ? AND deleted = 0`,
    [bookId],
  );
  return rows.map((row) => row.id);
}

/** Removes a book with its readings, and a set also with the readings of the volumes kept in it. */
export async function removeFromShelf(bookId: string): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    await takeOffShelf(bookId, tx);
    await tx.run(
      `${WANTED} UPDATE reading_logs SET deleted = 1, dirty = 1
       WHERE deleted = 0 AND (book_id IN wanted OR book_id IN (
         SELECT b.id FROM books b LEFT JOIN family_books fb ON fb.book_id = b.id
         WHERE b.parent_id IN wanted AND (fb.set_id IS NULL OR fb.set_id IN wanted)))`,
      [JSON.stringify([bookId])],
    );
  });
}
