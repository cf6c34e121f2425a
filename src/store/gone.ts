import { currentStrings } from '@/strings';

import { getDb, type Sql } from './db';

/**
 * Thrown when the thing that somebody wants to change has been deleted or changed in the meantime,
 * for instance by the other parent.
 */
export class Gone extends Error {
  constructor() {
    super(currentStrings().errors.gone);
  }
}

/** Throws `Gone` if the write has found no row to change. */
export async function orGone(write: Promise<{ changes: number }>): Promise<void> {
  if ((await write).changes === 0) throw new Gone();
}

/** Throws `Gone` if the row is deleted, for instance a list that a book is to be put into. */
export async function mustBeThere(table: string, id: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  const found = await db.getFirst(`SELECT 1 FROM ${table} WHERE id = ? AND deleted = 0`, [id]);
  if (!found) throw new Gone();
}
