import { currentStrings } from '@/strings';

import { getDb, type Sql } from './db';

/** What somebody was about to change is no longer there, or no longer so: the other parent was quicker. */
export class Gone extends Error {
  constructor() {
    super(currentStrings().errors.gone);
  }
}

/** For a write that has to find its row. */
export async function orGone(write: Promise<{ changes: number }>): Promise<void> {
  if ((await write).changes === 0) throw new Gone();
}

/** For what is put into something else, or at a place. */
export async function mustBeThere(table: string, id: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  const found = await db.getFirst(`SELECT 1 FROM ${table} WHERE id = ? AND deleted = 0`, [id]);
  if (!found) throw new Gone();
}
