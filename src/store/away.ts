import { localDateTime } from '@/lib/day';

import { LENDS, rejoinPlaces } from './book-places';
import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { WANTED } from './set-parts';
import { ensureAllOnShelf } from './shelf';
import { SHELF_COLUMNS, type ShelfBook, type ShelfBookRow, toShelfBook } from './shelf-books';

/** Why a book left the shelf. */
const AWAY_REASONS = ['returned', 'given', 'lost'] as const;
export type AwayReason = (typeof AWAY_REASONS)[number];

export const toAwayReason = (value: unknown): AwayReason | null =>
  AWAY_REASONS.find((reason) => reason === value) ?? null;

/**
 * A set leaves together with the books that are filed under it. The lender is only noted for books
 * that have none yet.
 */
export const markAway = (
  bookId: string,
  reason: AwayReason,
  lenderId: string | null = null,
  tx?: Sql,
): Promise<void> => markAwayMany([bookId], reason, lenderId, tx);

export async function markAwayMany(
  bookIds: string[],
  reason: AwayReason,
  lenderId: string | null = null,
  tx?: Sql,
): Promise<void> {
  if (bookIds.length === 0) return;
  const db = tx ?? (await getDb());
  await db.run(
    `${WANTED} UPDATE family_books SET deleted = 1, away_reason = ?, away_at = ?, dirty = 1,
       location_id = COALESCE(leaving.lender, ?, location_id)
     FROM (SELECT fb.id, l.id AS lender FROM family_books fb
       LEFT JOIN books b ON b.id = fb.book_id LEFT JOIN book_locations l ON ${LENDS}
       WHERE fb.deleted = 0 AND fb.book_id IN with_parts) leaving
     WHERE family_books.id = leaving.id`,
    [JSON.stringify(bookIds), reason, localDateTime(), lenderId],
  );
}

/** The shelf rows that went away together, with the places they had. */
export type AwayUndo = { id: string; location_id: string | null }[];

export async function markAwayUndoable(
  bookId: string,
  reason: AwayReason,
  lenderId: string | null = null,
): Promise<AwayUndo> {
  return (await getDb()).withTransaction(async (tx) => {
    const leaving = await tx.getAll<AwayUndo[number]>(
      `${WANTED} SELECT id, location_id FROM family_books WHERE deleted = 0 AND book_id IN with_parts`,
      [JSON.stringify([bookId])],
    );
    await markAway(bookId, reason, lenderId, tx);
    return leaving;
  });
}

export async function undoAway(undo: AwayUndo): Promise<void> {
  const db = await getDb();
  await db.run(
    `UPDATE family_books SET deleted = 0, away_reason = NULL, away_at = NULL, dirty = 1,
       location_id = saved.value ->> 'location_id'
     FROM json_each(?) saved WHERE family_books.id = saved.value ->> 'id'`,
    [JSON.stringify(undo)],
  );
}

/**
 * Puts a book back on the shelf, and a set with the books that left together with it. All keep
 * their places. A book that shares its set's place or lender moves with the set from then on.
 */
export async function restoreFromAway(bookId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    const left = await db.getAll<{ book_id: string }>(
      `${WANTED} SELECT fb.book_id FROM family_books fb JOIN family_books self
         ON self.book_id IN wanted AND self.deleted = 1
           AND self.away_reason IS fb.away_reason AND self.away_at IS fb.away_at
           AND COALESCE(self.away_reason, self.away_at) IS NOT NULL
       WHERE fb.deleted = 1 AND fb.book_id IN with_parts`,
      [JSON.stringify([bookId])],
    );
    const back = [bookId, ...left.map((row) => row.book_id)];
    await ensureAllOnShelf(back, db);
    await rejoinPlaces(back, db);
  });
}

/** The ids of the shelf rows from a sync whose books have no shelf row on this phone yet. */
export async function listNewToShelf(
  rows: { id: string; book_id?: unknown }[],
  tx: Sql,
): Promise<string[]> {
  const fresh = await tx.getAll<{ id: string }>(
    `SELECT value ->> 'id' AS id FROM json_each(?)
     WHERE value ->> 'book_id' NOT IN (SELECT book_id FROM family_books)`,
    [JSON.stringify(rows.map(({ id, book_id }) => ({ id, book_id })))],
  );
  return fresh.map(({ id }) => id);
}

/**
 * A sync may bring a set's books that this phone didn't know yet; `arrived` are the ids of all new
 * shelf rows. If the set was taken off the shelf on this phone in the meantime, the books that had
 * come home together with it leave, too. `told` names the rows, as `table:id`, that this phone has
 * sent in the same sync.
 */
export async function leaveWithSets(arrived: string[], told: string[], tx: Sql): Promise<void> {
  await tx.run(
    `WITH told AS (SELECT value AS row FROM json_each(?))
     UPDATE family_books SET deleted = 1, away_reason = gone.away_reason, away_at = gone.away_at,
       location_id = gone.location_id, dirty = 1
     FROM books b, family_books gone
     WHERE family_books.id IN (SELECT value FROM json_each(?)) AND b.id = family_books.book_id
       AND family_books.deleted = 0 AND family_books.dirty = 0
       AND 'family_books:' || family_books.id NOT IN told
       AND gone.book_id = COALESCE(family_books.set_id, b.parent_id)
       AND gone.created_at = family_books.created_at
       AND gone.deleted = 1 AND (gone.dirty = 1 OR 'family_books:' || gone.id IN told)`,
    [JSON.stringify(told), JSON.stringify(arrived)],
  );
}

export interface AwayState {
  reason: AwayReason;
  at: string;
  lender: { id: string; name: string } | null;
}

const LIVE_LENDER = `book_locations l
  ON l.id = fb.location_id AND l.deleted = 0 AND l.kind = 'lender'`;

export async function getAwayState(bookId: string): Promise<AwayState | null> {
  const db = await getDb();
  const row = await db.getFirst<{
    away_reason: string;
    away_at: string;
    lender_id: string | null;
    lender_name: string;
  }>(
    `SELECT fb.away_reason, fb.away_at, l.id AS lender_id, l.name AS lender_name
     FROM family_books fb LEFT JOIN ${LIVE_LENDER}
     WHERE fb.book_id = ? AND fb.deleted = 1`,
    [bookId],
  );
  const reason = toAwayReason(row?.away_reason);
  if (!row || !reason) return null;
  const lender = row.lender_id ? { id: row.lender_id, name: row.lender_name } : null;
  return { reason, at: row.away_at, lender };
}

/** A book that has left the shelf, or that the family has only read somewhere else. */
export interface AwayBook extends ShelfBook {
  away_reason: AwayReason | 'elsewhere';
  away_at: string | null;
  lender_id: string | null;
  lender_name: string | null;
}

type AwayBookRow = ShelfBookRow & Pick<AwayBook, 'away_at' | 'lender_id' | 'lender_name'>;

export async function listAwayBooks(): Promise<AwayBook[]> {
  const db = await getDb();
  const [left, elsewhere] = await Promise.all([
    db.getAll<AwayBookRow & { away_reason: string }>(
      `SELECT ${SHELF_COLUMNS}, fb.away_reason, fb.away_at, l.id AS lender_id, l.name AS lender_name
       FROM family_books fb JOIN books b ON b.id = fb.book_id LEFT JOIN ${LIVE_LENDER}
       WHERE fb.deleted = 1 AND fb.away_reason IN (SELECT value FROM json_each(?))
       ORDER BY fb.away_at DESC, b.rowid DESC`,
      [JSON.stringify(AWAY_REASONS)],
    ),
    db.getAll<Omit<AwayBookRow, 'away_at'> & { last_read: string }>(
      `SELECT ${SHELF_COLUMNS}, NULL AS lender_id, NULL AS lender_name,
         (SELECT MAX(read_at) FROM reading_logs g WHERE g.book_id = b.id AND g.deleted = 0) AS last_read
       FROM books b LEFT JOIN family_books fb ON fb.book_id = b.id
       WHERE b.kind <> 'set' AND NOT EXISTS (SELECT 1 FROM family_books WHERE book_id = b.id)
         AND last_read IS NOT NULL
       ORDER BY last_read DESC, b.rowid DESC`,
    ),
  ]);
  const toAway = (row: AwayBookRow, reason: AwayBook['away_reason']): AwayBook => ({
    ...toShelfBook(row),
    away_reason: reason,
    away_at: row.away_at,
    lender_id: row.lender_id,
    lender_name: row.lender_name,
  });
  const books = [
    ...left.map((row) => toAway(row, toAwayReason(row.away_reason)!)),
    ...elsewhere.map((row) => toAway({ ...row, away_at: row.last_read }, 'elsewhere')),
  ];
  const at = (book: AwayBook) => book.away_at ?? '';
  return books.sort((a, b) => Number(at(a) < at(b)) - Number(at(a) > at(b)));
}

/** Whether a book is at home. For a set, one of its books is enough. */
export async function shelfPresence(bookId: string): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `${WANTED} SELECT 1 FROM family_books WHERE deleted = 0 AND book_id IN with_parts LIMIT 1`,
    [JSON.stringify([bookId])],
  );
  return found !== null;
}

/** Whether all these books would leave the shelf with the set. */
export async function allLeaveWith(setId: string, bookIds: ReadonlySet<string>): Promise<boolean> {
  const db = await getDb();
  const leaving = await db.getFirst<{ count: number }>(
    `${WANTED} SELECT COUNT(*) AS count FROM family_books
     WHERE deleted = 0 AND book_id IN filed AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([setId]), JSON.stringify([...bookIds])],
  );
  return bookIds.size > 0 && leaving?.count === bookIds.size;
}

export async function getOffShelfBookIds(bookIds: string[]): Promise<Set<string>> {
  if (bookIds.length === 0) return new Set();
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string }>(
    `SELECT book_id FROM family_books
     WHERE deleted = 1 AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  return new Set(rows.map((row) => row.book_id));
}
