/*
 * Stars are rows that get switched on and off through `deleted`, and each switch sets `dirty`.
 */
import { localDateTime } from '@/lib/day';

import { getDb, newId, type Sql } from './db';
import { kvGet } from './kv';

/** Keeps one of the service's lists among the family's own. The service goes on updating it. */
export async function starList(listId: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  // Live rows sort first, as 0 comes before 1, so a deleted row is revived only if the list has no
  // live star.
  const star = await db.getFirst<{ id: string; deleted: number }>(
    `SELECT id, deleted FROM list_stars WHERE list_id = ? ORDER BY deleted LIMIT 1`,
    [listId],
  );
  if (!star) {
    await db.run(`INSERT INTO list_stars (id, list_id, created_by, dirty) VALUES (?, ?, ?, 1)`, [
      newId(),
      listId,
      await kvGet('user_id', tx),
    ]);
  } else if (star.deleted) {
    await db.run(`UPDATE list_stars SET deleted = 0, dirty = 1, created_at = ? WHERE id = ?`, [
      localDateTime(),
      star.id,
    ]);
  }
}

/**
 * Without a live star no row matches, so a second call changes nothing.
 */
export async function unstarList(listId: string): Promise<void> {
  const db = await getDb();
  await db.run(`UPDATE list_stars SET deleted = 1, dirty = 1 WHERE list_id = ? AND deleted = 0`, [
    listId,
  ]);
}
