import { existsSync, mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import { pathToFileURL } from 'node:url';

import { DatabaseSync, type StatementSyncInstance } from '@photostructure/sqlite';

export type Value = string | number | bigint | Uint8Array | null;

const SQLITE_FULL = 13;
const HOUR_MS = 3_600_000;

/**
 * The service's one SQLite file. Calls are synchronous, so no request sees half of another one's
 * change, unless there is an `await` in the middle of it.
 */
export type Db = {
  run(sql: string, ...values: Value[]): number;
  get<Row>(sql: string, ...values: Value[]): Row | undefined;
  all<Row>(sql: string, ...values: Value[]): Row[];
  script(sql: string): void;
  transaction<T>(act: () => T): T;
  close(): void;
};

/** Whether the disk is full: nothing can be written until there is room again. */
export const isDiskFull = (error: unknown): boolean =>
  (error as { errcode?: number }).errcode === SQLITE_FULL;

/** Other people who have an account on this machine can't look into the folder. */
export const makeFolderOf = (path: string) =>
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });

export function openDatabase(path: string): Db {
  if (path !== ':memory:') makeFolderOf(path);
  const db = new DatabaseSync(path);
  db.exec('PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON; PRAGMA busy_timeout = 5000;');
  // Writes zeros over what is deleted. Otherwise a deleted photo would stay in the file until something
  // else needs its room.
  db.exec('PRAGMA secure_delete = ON');
  // The `-wal` file may still hold the photo, too. So that file is emptied every hour, unless a backup
  // is reading the data: nobody should have to wait for that.
  const emptying = setInterval(() => {
    try {
      db.exec('PRAGMA busy_timeout = 0; PRAGMA wal_checkpoint(TRUNCATE)');
    } catch (error) {
      console.error(error);
    }
    db.exec('PRAGMA busy_timeout = 5000');
  }, HOUR_MS).unref();

  const prepared = new Map<string, StatementSyncInstance>();
  const statement = (sql: string) => {
    const known = prepared.get(sql);
    if (known) return known;
    const made = db.prepare(sql);
    if (prepared.size < 500) prepared.set(sql, made);
    return made;
  };
  let inside = false;

  return {
    run: (sql, ...values) => Number(statement(sql).run(...values).changes),
    get: <Row>(sql: string, ...values: Value[]) => statement(sql).get(...values) as Row | undefined,
    all: <Row>(sql: string, ...values: Value[]) => statement(sql).all(...values) as Row[],
    script: (sql) => db.exec(sql),
    transaction(act) {
      if (inside) return act();
      db.exec('BEGIN IMMEDIATE');
      inside = true;
      try {
        const result = act();
        db.exec('COMMIT');
        return result;
      } catch (error) {
        // When the disk is full, SQLite has already rolled the transaction back by itself.
        if (db.isTransaction) db.exec('ROLLBACK');
        throw error;
      } finally {
        inside = false;
      }
    },
    close() {
      clearInterval(emptying);
      // The prepared statements are still open. Without this line, the newest changes would stay in
      // the `-wal` file, and a copy of the database file alone would lack them.
      db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
      db.close();
    },
  };
}

/**
 * Reads one row from a database file without changing anything on the disk. SQLite would put files
 * of its own beside a database that nobody has open, unless it is opened as immutable.
 */
export function peek(path: string, sql: string): unknown {
  const isInUse = existsSync(`${path}-wal`);
  const name = isInUse ? path : `${pathToFileURL(path)}?immutable=1`;
  const db = new DatabaseSync(name, { readOnly: true });
  try {
    return db.prepare(sql).get();
  } finally {
    db.close();
  }
}
