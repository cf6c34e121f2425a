import { PENDING_TITLE } from '@/lib/book-title';
import { localDateTime } from '@/lib/day';

import { getDb } from './db';

/** The picture of a scan helps a parent to tell later which book it was. It stays on this phone. */
export async function saveScanShot(bookId: string, image: string): Promise<void> {
  const db = await getDb();
  await db.run(`INSERT OR REPLACE INTO scan_shots (book_id, image, created_at) VALUES (?, ?, ?)`, [
    bookId,
    image,
    localDateTime(),
  ]);
}

export const getScanShot = async (bookId: string): Promise<string | null> =>
  (await getScanShots([bookId])).get(bookId) ?? null;

export async function getScanShots(bookIds: string[]): Promise<Map<string, string>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<{ book_id: string; image: string }>(
    `SELECT book_id, image FROM scan_shots WHERE book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  return new Map(rows.map((row) => [row.book_id, row.image]));
}

export async function deleteScanShot(bookId: string): Promise<void> {
  const db = await getDb();
  await db.run(`DELETE FROM scan_shots WHERE book_id = ?`, [bookId]);
}

/** Forgets the pictures of books that have been identified, and the old ones. */
export async function pruneScanShots(days = 60): Promise<void> {
  const db = await getDb();
  await db.run(
    `DELETE FROM scan_shots WHERE created_at < datetime(?, ?)
       OR book_id IN (SELECT id FROM books WHERE title <> ?)`,
    [localDateTime(), `-${Math.round(days)} days`, PENDING_TITLE],
  );
}
