import {
  openSqlite,
  removeSqlite,
  type SqlConnection,
  type SqliteDriver,
  type SqlRow,
} from '@/platform/sqlite';

import { libraryFile, swapLibraryFile } from './library-file';
import { OWN_ROWS } from './own-rows';
import { TABLES } from './schema';

/** What SQLite says of a file that it can't make sense of; a full device or a busy file is no damage. */
const DAMAGE = /database disk image is malformed|malformed database schema|file is not a database/;

export const isDamage = (error: unknown): boolean => DAMAGE.test(String(error));

/** Tells, after the next start, that the library was damaged. */
export const LIBRARY_MENDED = 'library_mended';

/** Tried one by one where no index tells which rows there are: enough for all settings. */
const FIRST_ROWS = Array.from({ length: 1000 }, (_, at) => ({ id: at + 1 }));

/** What can still be read: an index names the rows behind a gap. */
async function readRows(db: SqlConnection, table: string, which: string): Promise<SqlRow[]> {
  const all = `SELECT * FROM ${table} NOT INDEXED WHERE ${which}`;
  const whole = await db.getAll(all).catch(() => null);
  if (whole) return whole;
  const named = (by: string) =>
    db.getAll<{ id: number }>(`SELECT rowid AS id FROM ${table} WHERE ${by}`);
  const ids = await named(which)
    // A file that was not brought up to date yet has an index for this alone.
    .catch(() => named(which.replace('dirty > 0', 'dirty = 1')))
    .catch((error) => (isDamage(error) ? FIRST_ROWS : []));
  const rows: SqlRow[] = [];
  for (const { id } of ids) {
    const row = await db.getFirst(`${all} AND rowid = ?`, [id]).catch(() => null);
    if (row) rows.push(row);
  }
  return rows;
}

async function takeAlong(from: SqlConnection, to: SqlConnection): Promise<void> {
  // Makes SQLite read on in a file that was cut off, or whose list of tables has a gap.
  await from.exec('PRAGMA writable_schema = ON').catch(() => {});
  const isReadable = await from.getFirst(`SELECT 1 FROM sqlite_master`).catch(() => null);
  for (const [table, columns] of Object.entries(TABLES)) {
    const which = 'dirty' in columns ? 'dirty > 0' : OWN_ROWS[table as keyof typeof OWN_ROWS];
    for (const row of isReadable ? await readRows(from, table, which) : []) {
      const names = Object.keys(row).filter((name) => name in columns);
      await to.run(
        `INSERT OR IGNORE INTO ${table} (${names.join()}) VALUES (${names.map(() => '?').join()})`,
        names.map((name) => row[name]!),
      );
    }
  }
  await to.run(`INSERT OR REPLACE INTO kv (key, value) VALUES (?, '1')`, [LIBRARY_MENDED]);
}

/**
 * Puts a damaged library aside and opens a new one with all that only this phone had. Until the new
 * one is complete the damaged one stays the library: a start that is cut off begins again.
 */
export async function replaceLibrary(
  damaged: SqliteDriver,
  prepare: (fresh: SqliteDriver) => Promise<void>,
): Promise<SqliteDriver> {
  const { aside } = await libraryFile();
  await removeSqlite(aside);
  const fresh = await openSqlite(aside);
  try {
    await prepare(fresh);
    await fresh.exclusive((tx) => takeAlong(damaged, tx));
    await swapLibraryFile();
  } catch (error) {
    await fresh.close().catch(() => {});
    throw error;
  }
  return fresh;
}
