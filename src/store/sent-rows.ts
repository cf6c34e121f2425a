import { type SqlRow } from '@/platform/sqlite-types';

import { type Sql } from './db';
import { type DirtyBatch, dirtyFingerprint, type Prints, SENT_AGAIN } from './dirty-rows';
import { bumpLocalRev, tellSent } from './local-changes';
import { sendPhotosAgain } from './location-photos';
import { SYNCED_TABLES, type SyncedTable } from './schema';

type DirtyRow = SqlRow & { id: string; rev: number };

export const keysOf = <T extends object>(of: T) => Object.keys(of) as (keyof T & string)[];

/** Where two phones have said something of one thing, the newer row counts. */
const NEWEST_COUNTS = ['content_prefs', 'family_book_facts', 'plans'];

/** Notes the newest revision of rows that keep what they hold. */
async function raiseRevs(tx: Sql, table: string, revs: [id: string, rev: number][]) {
  if (revs.length === 0) return;
  if (NEWEST_COUNTS.includes(table)) bumpLocalRev();
  await tx.run(
    `UPDATE ${table} SET rev = known.value ->> 1 FROM json_each(?) known
     WHERE ${table}.id = known.value ->> 0 AND ${table}.rev < known.value ->> 1`,
    [JSON.stringify(revs)],
  );
}

/** The service has lost what it got after this revision: it gets that once more. */
export async function sendAgain(tx: Sql, rev: number): Promise<void> {
  await sendPhotosAgain(tx, rev);
  for (const table of SYNCED_TABLES) {
    // At 0 stands what the service has made, and no download has brought yet.
    await tx.run(
      `UPDATE ${table} SET dirty = ? WHERE dirty = 0 AND (rev > ? OR (rev = 0 AND deleted = 0))`,
      [SENT_AGAIN, rev],
    );
  }
  // What is left of a book that has become another one speaks of no book any more.
  await tx.run(
    `UPDATE family_books SET dirty = 0
     WHERE dirty = ? AND deleted = 1 AND book_id NOT IN (SELECT id FROM books)`,
    [SENT_AGAIN],
  );
  await tx.run(`UPDATE books SET pending = 1 WHERE rev > ?`, [rev]);
}

/** Rows that nobody has touched since the request was made have nothing left to send. */
export async function cleanUntouched(
  tx: Sql,
  table: SyncedTable,
  ids: string[],
  prints: Prints | undefined,
  holds: (row: DirtyRow) => boolean = () => true,
): Promise<void> {
  if (!prints || ids.length === 0) return;
  const dirty = await tx.getAll<DirtyRow>(
    `SELECT * FROM ${table} WHERE dirty > 0 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(ids)],
  );
  const untouched = dirty.filter(
    (row) => prints.get(row.id) === dirtyFingerprint(row) && holds(row),
  );
  if (untouched.length === 0) return;
  await tx.run(`UPDATE ${table} SET dirty = 0 WHERE id IN (SELECT value FROM json_each(?))`, [
    JSON.stringify(untouched.map(({ id }) => id)),
  ]);
  tx.afterCommit(async () => tellSent());
}

/** Takes over which rows the service has accepted, and under which revision. */
export async function settlePushed(
  tx: Sql,
  { changes, prints }: DirtyBatch,
  pushRevs: Record<string, number> = {},
): Promise<void> {
  for (const table of keysOf(changes)) {
    await cleanUntouched(tx, table, [...prints[table]!.keys()], prints[table]);
  }
  const revs = new Map<string, [string, number][]>();
  for (const [key, rev] of Object.entries(pushRevs)) {
    const colon = key.indexOf(':');
    const table = key.slice(0, colon);
    if (colon < 1 || typeof rev !== 'number' || !Object.hasOwn(changes, table)) continue;
    revs.set(table, [...(revs.get(table) ?? []), [key.slice(colon + 1), rev]]);
  }
  for (const [table, known] of revs) await raiseRevs(tx, table, known);
}
