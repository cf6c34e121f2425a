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

/** Key of a mark in the new library: after the next start, the user is told of the damage. */
export const LIBRARY_MENDED = 'library_mended';

/**
 * Row numbers to try one by one when no index can tell which rows a damaged table has. That many
 * are enough for `kv`, the table of the settings.
 */
const FIRST_ROWS = Array.from({ length: 1000 }, (_, at) => ({ id: at + 1 }));

/**
 * Reads the rows of a damaged table that can still be read. If it can't be read as a whole, an
 * index names its rows, also those behind the damaged part, and each is read by itself.
 */
async function readRows(db: SqlConnection, table: string, which: string): Promise<SqlRow[]> {
  const all = `SELECT * FROM ${table} NOT INDEXED WHERE ${which}`;
  const whole = await db.getAll(all).catch(() => null);
  if (whole) return whole;
  const named = (by: string) =>
    db.getAll<{ id: number }>(`SELECT rowid AS id FROM ${table} WHERE ${by}`);
  const ids = await named(which)
    // A library that hasn't been upgraded yet only has an index for `dirty = 1`.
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
 * Puts a damaged library aside and opens a new one with all that only this phone had. The damaged
 * one stays the library until the new one is complete. So if the app is closed in between, the next
 * start begins again.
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
