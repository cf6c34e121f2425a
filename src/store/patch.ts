import { type SqlValue } from '@/platform/sqlite-types';

import { type Sql } from './db';
import { mustBeThere, orGone } from './gone';

/**
 * Writes the fields that a patch brings and marks the row for the next sync; `undefined` leaves a
 * field as it is, and a patch of nothing writes nothing. Throws `Gone` if the row is deleted.
 */
export async function patchRow(
  db: Sql,
  table: string,
  id: string,
  fields: Record<string, SqlValue | undefined>,
): Promise<void> {
  const present = Object.entries(fields).filter(
    (field): field is [string, SqlValue] => field[1] !== undefined,
  );
  if (present.length === 0) return mustBeThere(table, id, db);
  const set = present.map(([name]) => `${name} = ?, `).join('');
  const values = present.map(([, value]) => value);
  const sql = `UPDATE ${table} SET ${set}dirty = 1 WHERE id = ? AND deleted = 0`;
  await orGone(db.run(sql, [...values, id]));
}

/** A typed text as it is stored: trimmed, and null if nothing is left. */
export const trimmedOrNull = (text: string | null): string | null => text?.trim() || null;

export const tombstone = (db: Sql, table: string, id: string) =>
  db.run(`UPDATE ${table} SET deleted = 1, dirty = 1 WHERE id = ?`, [id]);
