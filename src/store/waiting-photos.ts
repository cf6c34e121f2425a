import { getDb } from './db';
import { OWN_ROWS } from './own-rows';

/**
 * Not counted here: new books, which count among the family's changes; the entries of `kv`, whose
 * unfinished work is counted elsewhere; and pictures of scans, which are never sent.
 */
const { books, kv, scan_shots, ...waiting } = OWN_ROWS;

const COUNT = Object.entries(waiting)
  .map(([table, rows]) => `(SELECT COUNT(*) FROM ${table} WHERE ${rows})`)
  .join(' + ');

/** Counts books with photographed pages, and pictures of places, that are yet to be sent. */
export async function countWaitingPhotos(): Promise<number> {
  const db = await getDb();
  return (await db.getFirst<{ count: number }>(`SELECT ${COUNT} AS count`))?.count ?? 0;
}
