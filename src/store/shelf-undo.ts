import { getDb } from './db';

/** How a book stood in the family: where on the shelf, or why and since when it was away. */
export interface ShelfRow {
  deleted: number;
  away_reason: string | null;
  away_at: string | null;
  location_id: string | null;
}

/** A book that a scan has put on the shelf for the first time, once that is taken back. */
export const NOT_HERE: ShelfRow = {
  deleted: 1,
  away_reason: null,
  away_at: null,
  location_id: null,
};

/** Books that were never on the shelf have no row. */
export async function shelfRowsOf(bookIds: string[]): Promise<Map<string, ShelfRow>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<ShelfRow & { book_id: string }>(
    `SELECT book_id, deleted, away_reason, away_at, location_id FROM family_books
     WHERE book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  return new Map(rows.map(({ book_id: bookId, ...row }) => [bookId, row]));
}

/** Takes back what came after. Of a place that is gone meanwhile the service finds what is left. */
export async function putShelfRowBack(bookId: string, row: ShelfRow): Promise<void> {
  const db = await getDb();
  await db.run(
    `UPDATE family_books SET deleted = ?, away_reason = ?, away_at = ?, location_id = ?, dirty = 1
     WHERE book_id = ?`,
    [row.deleted, row.away_reason, row.away_at, row.location_id, bookId],
  );
}
