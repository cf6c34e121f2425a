import { parseJson } from '@/lib/json';
import { type SqlConnection, type SqlRow } from '@/platform/sqlite-types';

import { SYNCED_TABLES } from './schema';

/**
 * Columns that an update has added, by their tables, with what it has put there. Until what others wrote there
 * has come, rows go out without them: they would empty them for everybody.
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

/** Once all has come. A change of a known row that still waits has yet to hear what stands there. */
export const forgetLate = (db: SqlConnection) =>
  db.run(`DELETE FROM kv WHERE key = ? AND NOT EXISTS (${CHANGED})`, [KEY]);
