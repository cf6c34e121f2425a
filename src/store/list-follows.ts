import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { kvGet } from './kv';
import { starList } from './list-stars';
import { POSITION_STEP } from './positions';

/** A list followed twice counts once, at its first place. */
async function follows(childId: string | null): Promise<Map<string, string[]>> {
  const db = await getDb();
  const rows = await db.getAll<{ child_id: string; list_id: string }>(
    `SELECT f.child_id, f.list_id FROM list_follows f
     JOIN book_lists l ON l.id = f.list_id AND l.deleted = 0
     WHERE f.deleted = 0 ${childId === null ? '' : 'AND f.child_id = ?'}
     ORDER BY f.position, f.created_at, f.rowid`,
    childId === null ? [] : [childId],
  );
  const byChild = new Map<string, Set<string>>();
  for (const { child_id, list_id } of rows) {
    byChild.set(child_id, (byChild.get(child_id) ?? new Set()).add(list_id));
  }
  return new Map([...byChild].map(([child, lists]) => [child, [...lists]]));
}

/** The lists a child follows, in the order in which its plan uses them. */
export const listFollowedListIds = async (childId: string): Promise<string[]> =>
  (await follows(childId)).get(childId) ?? [];

export const listFollowsByChild = (): Promise<Map<string, string[]>> => follows(null);

export async function followList(childId: string, listId: string, tx?: Sql): Promise<void> {
  await inTransaction(tx, async (db) => {
    const follow = await db.getFirst<{ id: string; deleted: number }>(
      `SELECT id, deleted FROM list_follows WHERE child_id = ? AND list_id = ?
       ORDER BY deleted LIMIT 1`,
      [childId, listId],
    );
    const next = `(SELECT COALESCE(MAX(position), 0) + ${POSITION_STEP} FROM list_follows
      WHERE child_id = ? AND deleted = 0)`;
    if (!follow) {
      await db.run(
        `INSERT INTO list_follows (id, child_id, list_id, position, created_by, dirty)
         VALUES (?, ?, ?, ${next}, ?, 1)`,
        [newId(), childId, listId, childId, await kvGet('user_id', db)],
      );
    } else if (follow.deleted) {
      await db.run(
        `UPDATE list_follows SET deleted = 0, dirty = 1, position = ${next} WHERE id = ?`,
        [childId, follow.id],
      );
    }
    // A list of the service gets a star as well, so that it stays among the family's lists. A
    // child's own device may not give stars.
    if (await kvGet('my_child_id', db)) return;
    const official = await db.getFirst(
      `SELECT 1 FROM book_lists WHERE id = ? AND kind = 'official'`,
      [listId],
    );
    if (official) await starList(listId, db);
  });
}

export async function unfollowList(childId: string, listId: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `UPDATE list_follows SET deleted = 1, dirty = 1
     WHERE child_id = ? AND list_id = ? AND deleted = 0`,
    [childId, listId],
  );
}

/**
 * In older versions a child followed a single list, which was stored with the child's goals. Turns
 * that into a follow, unless the child has followed any list since.
 */
export async function migrateLegacyFollows(): Promise<void> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 FROM goals WHERE deleted = 0 AND list_id IS NOT NULL LIMIT 1`,
  );
  // The plan calls this each time that it loads. Most often there is nothing to do, and even an
  // empty transaction would make all other statements wait.
  if (!found) return;
  await db.withTransaction(async (tx) => {
    const legacy = await tx.getAll<{ child_id: string; list_id: string }>(
      `SELECT child_id, list_id FROM goals WHERE deleted = 0 AND list_id <> ''
         AND NOT EXISTS (SELECT 1 FROM list_follows f WHERE f.child_id = goals.child_id)`,
    );
    await tx.run(
      `INSERT INTO list_follows (id, child_id, list_id, position, created_by, dirty)
       SELECT value ->> 'id', value ->> 'child_id', value ->> 'list_id', ${POSITION_STEP}, ?, 1
       FROM json_each(?)`,
      [
        await kvGet('user_id', tx),
        JSON.stringify(legacy.map((goals) => ({ ...goals, id: newId() }))),
      ],
    );
    await tx.run(
      `UPDATE goals SET list_id = NULL, dirty = 1 WHERE deleted = 0 AND list_id IS NOT NULL`,
    );
  });
}
