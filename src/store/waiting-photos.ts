import { getDb } from './db';
import { OWN_ROWS } from './own-rows';

/** New books are counted with the family's changes; pictures of scans are never sent. */
const { books, kv, scan_shots, ...waiting } = OWN_ROWS;

const COUNT = Object.entries(waiting)
  .map(([table, rows]) => `(SELECT COUNT(*) FROM ${table} WHERE ${rows})`)
  .join(' + ');

/** Photographed pages, by book, and pictures of places that only this phone has. */
export async function countWaitingPhotos(): Promise<number> {
  const db = await getDb();
  return (await db.getFirst<{ count: number }>(`SELECT ${COUNT} AS count`))?.count ?? 0;
}
