import { type SqlRow } from '@/platform/sqlite-types';

import { type Sql } from './db';
import { type DirtyBatch, dirtyFingerprint, type Prints, SENT_AGAIN } from './dirty-rows';
import { bumpLocalRev, tellSent } from './local-changes';
import { sendPhotosAgain } from './location-photos';
import { SYNCED_TABLES, type SyncedTable } from './schema';

type DirtyRow = SqlRow & { id: string };

/**
 * In these tables, two phones may each have written a row about the same thing, and the one with
 * the newer revision counts. So a revision alone can change what a screen shows.
 */
const NEWEST_COUNTS = ['content_prefs', 'family_book_facts', 'plans'];

/** Stores newer revisions (by `table:id`) of rows whose content stays the same. */
async function raiseRevs(tx: Sql, table: SyncedTable, revs: Record<string, number>) {
  const start = `${table}:`;
  const known = Object.entries(revs).flatMap(([key, rev]) =>
    key.startsWith(start) && typeof rev === 'number' ? [[key.slice(start.length), rev]] : [],
  );
  if (known.length === 0) return;
  if (NEWEST_COUNTS.includes(table)) bumpLocalRev();
  await tx.run(
    `UPDATE ${table} SET rev = known.value ->> 1 FROM json_each(?) known
     WHERE ${table}.id = known.value ->> 0 AND ${table}.rev < known.value ->> 1`,
    [JSON.stringify(known)],
  );
}

/**
 * The service lacks all that it got after this revision, for instance because its data comes from a
 * backup. Marks these rows, books and photos to be sent once more.
 */
export async function sendAgain(tx: Sql, rev: number): Promise<void> {
  await sendPhotosAgain(tx, rev);
  for (const table of SYNCED_TABLES) {
    // A row at revision 0 that isn't dirty, such as a new plan, was made by the service, and no
    // sync has brought it yet. The service may have lost such rows, too, so they are sent as well.
    await tx.run(
      `UPDATE ${table} SET dirty = ? WHERE dirty = 0 AND (rev > ? OR (rev = 0 AND deleted = 0))`,
      [SENT_AGAIN, rev],
    );
  }
  // A book that has become another one leaves a deleted shelf row behind, whose book doesn't exist
  // any more. There is no use in sending that row.
  await tx.run(
    `UPDATE family_books SET dirty = 0
     WHERE dirty = ? AND deleted = 1 AND book_id NOT IN (SELECT id FROM books)`,
    [SENT_AGAIN],
  );
  await tx.run(`UPDATE books SET pending = 1 WHERE rev > ?`, [rev]);
}

/**
 * Marks rows as having nothing to send, unless they have changed since their `prints` were taken:
 * that change has yet to go out.
 */
async function cleanUntouched(tx: Sql, table: SyncedTable, prints: Prints): Promise<void> {
  const dirty = await tx.getAll<DirtyRow>(
    `SELECT * FROM ${table} WHERE dirty > 0 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([...prints.keys()])],
  );
  const untouched = dirty.filter((row) => prints.get(row.id) === dirtyFingerprint(row));
  if (untouched.length === 0) return;
  await tx.run(`UPDATE ${table} SET dirty = 0 WHERE id IN (SELECT value FROM json_each(?))`, [
    JSON.stringify(untouched.map(({ id }) => id)),
  ]);
  tx.afterCommit(async () => tellSent());
}

/** After an answer of the service: notes which rows it has accepted, and under which revisions. */
export async function settlePushed(
  tx: Sql,
  { prints }: DirtyBatch,
  revs: Record<string, number> = {},
): Promise<void> {
  for (const table of SYNCED_TABLES) {
    if (prints[table]) await cleanUntouched(tx, table, prints[table]);
    await raiseRevs(tx, table, revs);
  }
}
