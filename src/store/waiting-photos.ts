import { getDb } from './db';
import { type SyncedTable } from './dirty-rows';
import { type TableName } from './schema';

/** Which rows of the tables that the sync doesn't carry the service has yet to get. */
const WAITING: Record<Exclude<TableName, SyncedTable>, string> = {
  page_evidence_drafts: 'true',
  location_photos: 'uploaded = 0',
  // New books go with the family's changes, and are counted with them.
  books: 'false',
  scan_shots: 'false',
  set_members: 'false',
  kv: 'false',
};

const COUNT = Object.entries(WAITING)
  .map(([table, rows]) => `(SELECT COUNT(*) FROM ${table} WHERE ${rows})`)
  .join(' + ');

/** Photographed pages, by book, and pictures of places that only this phone has. */
export async function countWaitingPhotos(): Promise<number> {
  const db = await getDb();
  return (await db.getFirst<{ count: number }>(`SELECT ${COUNT} AS count`))?.count ?? 0;
}
