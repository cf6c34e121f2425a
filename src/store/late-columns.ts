import { parseJson } from '@/lib/json';
import { type SqlConnection, type SqlRow } from '@/platform/sqlite-types';

import { SYNCED_TABLES } from './schema';

/**
 * Columns that an update of the app has added, by table, with the default value that each row got.
 * Other phones may have filled them long ago. Until a sync has brought those values, a row is sent
 * without its defaults, which would otherwise replace them for everybody.
 */
export type LateColumns = Partial<Record<string, SqlRow>>;

const KEY = 'late_columns';

export async function readLate(db: SqlConnection): Promise<LateColumns> {
  const kept = await db.getFirst<{ value: string }>(`SELECT value FROM kv WHERE key = ?`, [KEY]);
  return (parseJson(kept?.value) ?? {}) as LateColumns;
}

export async function noteLate(db: SqlConnection, table: string, columns: string[]): Promise<void> {
  const added = await db.getFirst<SqlRow>(`SELECT ${columns.join()} FROM ${table} LIMIT 1`);
  if (!added) return;
  const late = await readLate(db);
  await db.run(`INSERT OR REPLACE INTO kv (key, value) VALUES (?, ?)`, [
    KEY,
    JSON.stringify({ ...late, [table]: { ...late[table], ...added } }),
  ]);
}

const CHANGED = SYNCED_TABLES.map(
  (table) => `SELECT 1 FROM ${table} WHERE dirty > 0 AND rev > 0`,
).join(' UNION ALL ');

/**
 * Called once a sync has brought everything. The columns stay noted as long as a changed row waits
 * to be sent: a sync doesn't overwrite such a row, so it still lacks the other phones' values.
 */
export const forgetLate = (db: SqlConnection) =>
  db.run(`DELETE FROM kv WHERE key = ? AND NOT EXISTS (${CHANGED})`, [KEY]);
