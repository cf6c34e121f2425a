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
  /** By that moment it is known also under another id. */
  created_at?: string | null;
}

/** A book that a scan has put on the shelf for the first time, once that is taken back. */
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

/** The rows of books, and of all that has to do with them where they are sets. */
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
 * Takes back that a book was put on the shelf: it stands as `before`, or is off it where it was new. So
 * does what came with a set; what came by itself stays. Of a place that is gone meanwhile the service
 * finds what is left. False when the book has no row yet.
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
    // What leaves together comes back together, should it have been the right one after all.
    const gone = before.get(bookId) ?? { ...NOT_HERE, away_at: localDateTime() };
    for (const [id, row] of rows) {
      const cameAlong = wasNew && row.created_at === self.created_at;
      // Filed there by the service, which knew the set when this phone didn't.
      const isFiled = wasNew && !before.has(bookId) && row.set_id === bookId;
      const stays = isFiled ? { ...row, set_id: null } : null;
      const was = before.get(id) ?? (cameAlong ? { ...gone, set_id: row.set_id } : stays);
      if (!was) continue;
      // Scanned by itself since, it stood with the set; not where the set had only been away.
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
 * Takes off a book that was never the family's, a set with what came together with it or in one visit,
 * `visit`. What stood there before stays where it stands, and in no set that is gone.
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
    // A lender has lent the set alone.
    await tx.run(
      `${WANTED} UPDATE family_books SET set_id = NULLIF(set_id, ?), dirty = 1,
         location_id = COALESCE(location_id, (SELECT l.id FROM family_books s JOIN book_locations l
           ON l.id = s.location_id AND l.kind = 'home' WHERE s.book_id IN wanted))
       WHERE deleted = 0 AND book_id IN filed`,
      [wanted, bookId],
    );
  });
}
