import { type SqlRow, type SqlValue } from '@/platform/sqlite';

import { type Sql } from './db';

/**
 * Rows are written many at a time, because every statement is a trip to the database's thread.
 * SQLite takes some 30,000 values in one statement.
 */
const ROWS_PER_STATEMENT = 50;

/** Inserts rows, or updates those whose ids exist already. All must have the same columns. */
export async function writeRows(db: Sql, table: string, rows: SqlRow[]): Promise<void> {
  if (rows.length === 0) return;
  const columns = Object.keys(rows[0]!);
  const places = `(${columns.map(() => '?').join()})`;
  const changes = columns.map((column) => `${column} = excluded.${column}`).join();
  for (let at = 0; at < rows.length; at += ROWS_PER_STATEMENT) {
    const some = rows.slice(at, at + ROWS_PER_STATEMENT);
    const values = some.flatMap((row): SqlValue[] => columns.map((column) => row[column]!));
    await db.run(
      `INSERT INTO ${table} (${columns.join()}) VALUES ${some.map(() => places).join()}
       ON CONFLICT (id) DO UPDATE SET ${changes}`,
      values,
    );
  }
}
