import { localDateTime } from '@/lib/day';

import { getDb, type Sql } from './db';
import { WANTED } from './set-parts';

/** How a book stood in the family: where on the shelf and in which set, or why and since when it was away. */
export interface ShelfRow {
  deleted: number;
  away_reason: string | null;
  away_at: string | null;
  location_id: string | null;
  set_id: string | null;
  /**
   * When the book came to the shelf. If the book gets another id, this moment stays the same, and
   * tells which book it was.
   */
  created_at?: string | null;
}

/** How a book stands after its first scan was taken back: off the shelf, as if never at home. */
export const NOT_HERE: ShelfRow = {
  deleted: 1,
  away_reason: null,
  away_at: null,
  location_id: null,
  set_id: null,
};

interface PresentRow extends ShelfRow {
  book_id: string;
  created_at: string | null;
}

/** The shelf rows of these books; for a set, also those of all books that have to do with it. */
export async function shelfRowsOf(bookIds: string[], tx?: Sql): Promise<Map<string, PresentRow>> {
  if (bookIds.length === 0) return new Map();
  const db = tx ?? (await getDb());
  const rows = await db.getAll<PresentRow>(
    `${WANTED} SELECT book_id, deleted, away_reason, away_at, location_id, set_id, created_at
     FROM family_books WHERE book_id IN wanted OR book_id IN related`,
    [JSON.stringify(bookIds)],
  );
  return new Map(rows.map((row) => [row.book_id, row]));
}

export type Shelf = ReadonlyMap<string, ShelfRow>;

export async function wholeShelf(): Promise<Shelf> {
  const db = await getDb();
  const rows = await db.getAll<PresentRow>(
    `SELECT book_id, deleted, away_reason, away_at, location_id, set_id, created_at FROM family_books`,
  );
  return new Map(rows.map((row) => [row.book_id, row]));
}

/**
 * Takes back that a book was put on the shelf. It stands again as in `before`, or leaves the shelf
 * if it was new there. The same happens to books that came along with a set; those that came by
 * themselves stay. If an old place has been deleted meanwhile, the service puts the book at the
 * photo or bookcase that the place belonged to. False when the book has no row yet.
 */
export async function putShelfRowsBack(
  bookId: string,
  before: Shelf,
  wasNew: boolean,
): Promise<boolean> {
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    const rows = await shelfRowsOf([bookId], tx);
    const self = rows.get(bookId);
    if (!self) return false;
    // The set and the books that came along share this `away_at`. By it they come back together, if
    // the set comes home after all.
    const gone = before.get(bookId) ?? { ...NOT_HERE, away_at: localDateTime() };
    for (const [id, row] of rows) {
      const cameAlong = wasNew && row.created_at === self.created_at;
      // The service has filed this book in the set, which it knew before this phone did. The book
      // stays on the shelf, but leaves the set.
      const isFiled = wasNew && !before.has(bookId) && row.set_id === bookId;
      const stays = isFiled ? { ...row, set_id: null } : null;
      const was = before.get(id) ?? (cameAlong ? { ...gone, set_id: row.set_id } : stays);
      if (!was) continue;
      // A volume that came with the set, and was then scanned by itself, stays. It stood where the
      // set did, so that becomes its own place. If the set was only away before, the volume gets
      // the place that it has in `before`.
      const stoodThere = cameAlong && !was.deleted && !before.has(bookId);
      const place = was.location_id ?? (stoodThere ? self.location_id : null);
      const values = [was.deleted, was.away_reason, was.away_at, place, was.set_id];
      await tx.run(
        `UPDATE family_books SET deleted = ?, away_reason = ?, away_at = ?, location_id = ?,
           set_id = ?, dirty = 1
         WHERE book_id = ? AND (deleted, away_reason, away_at, location_id, set_id) IS NOT (?, ?, ?, ?, ?)`,
        [...values, id, ...values],
      );
    }
    return true;
  });
}

/**
 * Takes a book off the shelf that isn't the family's. A set takes along the books that came at the
 * same moment, or in the same visit of the scanner (`visit`). Its other books were at home before:
 * they stay where they stand, and leave the set.
 */
export async function takeOffWhatCame(bookId: string, visit: string[]): Promise<void> {
  const db = await getDb();
  const wanted = JSON.stringify([bookId]);
  await db.withTransaction(async (tx) => {
    await tx.run(
      `${WANTED} UPDATE family_books SET deleted = 1, away_at = ?, dirty = 1
       WHERE deleted = 0 AND book_id IN with_parts
         AND (created_at IS (SELECT created_at FROM family_books WHERE book_id IN wanted)
           OR book_id IN (SELECT value FROM json_each(?)))`,
      [wanted, localDateTime(), JSON.stringify(visit)],
    );
    // The books that stay get the set's place if they have none. They don't get its lender, who has
    // lent the set, but not them.
    await tx.run(
      `${WANTED} UPDATE family_books SET set_id = NULLIF(set_id, ?), dirty = 1,
         location_id = COALESCE(location_id, (SELECT l.id FROM family_books s JOIN book_locations l
           ON l.id = s.location_id AND l.kind = 'home' WHERE s.book_id IN wanted))
       WHERE deleted = 0 AND book_id IN filed`,
      [wanted, bookId],
    );
  });
}
