import { getDb, type Sql } from './db';
import { inTransaction } from './in-transaction';

/** A book that the service lists with a set. A `member` isn't one of the set's own volumes. */
interface ListedVolume {
  id: string;
  member?: boolean | null;
  set_no?: number | null;
}

/** Remembers the members that the catalogue counts among a set, so that its pages work offline. */
export async function noteSetMembers(
  setId: string,
  volumes: ListedVolume[],
  tx?: Sql,
): Promise<void> {
  const members = volumes.filter((volume) => volume.member);
  if (members.length === 0 && !(await hasSetMembers(setId, tx))) return;
  await inTransaction(tx, async (db) => {
    const known = JSON.stringify(members);
    // This runs each time that the set's page opens. Only real changes are written, because every
    // write makes the screens load again.
    await db.run(
      `DELETE FROM set_members WHERE set_id = ?
         AND book_id NOT IN (SELECT value ->> 'id' FROM json_each(?))`,
      [setId, known],
    );
    await db.run(
      `INSERT INTO set_members (set_id, book_id, no)
       SELECT ?, value ->> 'id', value ->> 'set_no' FROM json_each(?) WHERE true
       ON CONFLICT DO UPDATE SET no = excluded.no WHERE no IS NOT excluded.no`,
      [setId, known],
    );
  });
}

export async function getSetMemberNo(setId: string, bookId: string): Promise<number | null> {
  const db = await getDb();
  const row = await db.getFirst<{ no: number | null }>(
    `SELECT no FROM set_members WHERE set_id = ? AND book_id = ?`,
    [setId, bookId],
  );
  return row?.no ?? null;
}

export async function hasSetMembers(setId: string, tx?: Sql): Promise<boolean> {
  const db = tx ?? (await getDb());
  const row = await db.getFirst(`SELECT 1 FROM set_members WHERE set_id = ? LIMIT 1`, [setId]);
  return row !== null;
}
