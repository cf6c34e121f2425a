import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import {
  DatabaseSync,
  type DatabaseSyncInstance,
  type StatementSyncInstance,
} from '@photostructure/sqlite';

import { type OpenSqlite, type SqlConnection, type SqlValue } from '@/platform/sqlite-types';

import { type Chance } from './chance';

export type * from '@/platform/sqlite-types';

let folder: string | undefined;

/** Where the test's database files stand; another folder is another phone. */
export const databaseFolder = (): string =>
  (folder ??= mkdtempSync(join(tmpdir(), 'wrenfold-test-')));

export const useDatabaseFolder = (path: string): void => void (folder = path);

let chance: Chance | null = null;

/** From now on, statements that are sent together may run in any order, as on a phone. */
export const runInAnyOrder = (by: Chance | null): void => void (chance = by);

const turn = (by: Chance) => new Promise((resolve) => setTimeout(resolve, by.below(5)));

/**
 * Makes every number a REAL, as iOS does. The plus sign takes away the type affinity that `CAST`
 * gives.
 */
function withReals(sql: string, params: SqlValue[]): string {
  let at = 0;
  return sql.replace(/\?(\d*)/g, (mark, no) =>
    typeof params[no ? no - 1 : at++] === 'number' ? `(+CAST(${mark} AS REAL))` : mark,
  );
}

export function connection(db: DatabaseSyncInstance): SqlConnection {
  const prepared = new Map<string, StatementSyncInstance>();
  const statement = (plain: string, params: SqlValue[]) => {
    const sql = withReals(plain, params);
    const known = prepared.get(sql);
    if (known) return known;
    const made = db.prepare(sql);
    if (prepared.size < 200) prepared.set(sql, made);
    return made;
  };
  return {
    async run(sql, params = []) {
      if (chance) await turn(chance);
      const { changes, lastInsertRowid } = statement(sql, params).run(...params);
      return { changes: Number(changes), lastInsertRowId: Number(lastInsertRowid) };
    },
    async exec(sql) {
      if (chance) await turn(chance);
      db.exec(sql);
    },
    async getFirst<T>(sql: string, params: SqlValue[] = []) {
      if (chance) await turn(chance);
      return (statement(sql, params).get(...params) as T | undefined) ?? null;
    },
    async getAll<T>(sql: string, params: SqlValue[] = []) {
      if (chance) await turn(chance);
      return statement(sql, params).all(...params) as T[];
    },
  };
}

/** A real database file with a second connection for the exclusive transaction, as on the phone. */
export const openSqlite: OpenSqlite = async (name) => {
  const path = join(databaseFolder(), name);
  // With `defensive`, the app couldn't rescue anything from a file whose list of tables is damaged.
  const db = new DatabaseSync(path, { defensive: false });
  return {
    ...connection(db),
    separateExclusive: true,
    async exclusive(task) {
      const own = new DatabaseSync(path);
      try {
        own.exec('BEGIN');
        const result = await task(connection(own));
        own.exec('COMMIT');
        return result;
      } catch (error) {
        if (own.isTransaction) own.exec('ROLLBACK');
        throw error;
      } finally {
        own.close();
      }
    },
    async close() {
      db.close();
    },
  };
};

export const removeSqlite = async (name: string): Promise<void> => {
  for (const end of ['-wal', '-shm', '']) {
    rmSync(join(databaseFolder(), name + end), { force: true });
  }
};
