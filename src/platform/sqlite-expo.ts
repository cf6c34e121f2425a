import {
  deleteDatabaseAsync,
  type SQLiteDatabase,
  type SQLiteExecuteAsyncResult,
} from 'expo-sqlite';

import { type SqlConnection, type SqlValue } from './sqlite-types';

/**
 * Runs one statement. If it fails in a browser, finalizing it fails, too, with an error that
 * doesn't say why. That second error is ignored.
 */
async function execute<Row, T>(
  db: SQLiteDatabase,
  sql: string,
  params: SqlValue[],
  read: (result: SQLiteExecuteAsyncResult<Row>) => T,
): Promise<Awaited<T>> {
  const statement = await db.prepareAsync(sql);
  try {
    return await read(await statement.executeAsync<Row>(params));
  } finally {
    await statement.finalizeAsync().catch(() => {});
  }
}

export const connection = (db: SQLiteDatabase): SqlConnection => ({
  run: (sql, params = []) =>
    execute(db, sql, params, ({ changes, lastInsertRowId }) => ({ changes, lastInsertRowId })),
  exec: (sql) => db.execAsync(sql),
  getFirst: <Row>(sql: string, params: SqlValue[] = []) =>
    execute(db, sql, params, (result: SQLiteExecuteAsyncResult<Row>) => result.getFirstAsync()),
  getAll: <Row>(sql: string, params: SqlValue[] = []) =>
    execute(db, sql, params, (result: SQLiteExecuteAsyncResult<Row>) => result.getAllAsync()),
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
    // When the disk is full, SQLite has ended the transaction already and this fails, too. The
    // caller needs the first error.
    await own.exec('ROLLBACK').catch(() => {});
    throw error;
  }
}

/**
 * Removes a closed database file and the files that SQLite may have left beside it. It doesn't
 * matter if one of them is missing.
 */
export async function removeSqlite(name: string): Promise<void> {
  for (const file of [`${name}-wal`, `${name}-shm`, name]) {
    await deleteDatabaseAsync(file).catch(() => {});
  }
}
