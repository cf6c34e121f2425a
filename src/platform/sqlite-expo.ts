import { deleteDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';

import { type SqlConnection } from './sqlite-types';

export const connection = (db: SQLiteDatabase): SqlConnection => ({
  async run(sql, params = []) {
    const { changes, lastInsertRowId } = await db.runAsync(sql, params);
    return { changes, lastInsertRowId };
  },
  exec: (sql) => db.execAsync(sql),
  getFirst: (sql, params = []) => db.getFirstAsync(sql, params),
  getAll: (sql, params = []) => db.getAllAsync(sql, params),
});

export async function transaction<T>(
  own: SqlConnection,
  task: (connection: SqlConnection) => Promise<T>,
): Promise<T> {
  await own.exec('BEGIN IMMEDIATE');
  try {
    const result = await task(own);
    await own.exec('COMMIT');
    return result;
  } catch (error) {
    // A full disk has ended the transaction already: the failure to tell is the first one.
    await own.exec('ROLLBACK').catch(() => {});
    throw error;
  }
}

/** Removes a closed file with what SQLite may have left beside it; one that isn't there is no matter. */
export async function removeSqlite(name: string): Promise<void> {
  for (const file of [`${name}-wal`, `${name}-shm`, name]) {
    await deleteDatabaseAsync(file).catch(() => {});
  }
}
