import { type SyncChanges } from '@/api/wire/sync';
import { type Sql } from '@/store/db';
import { type DirtyBatch, SENT_AGAIN } from '@/store/dirty-rows';
import { cleanUntouched, keysOf } from '@/store/sent-rows';

/** A change that found no room in the push gives way to a newer one of the service. */
export async function yieldDeferred(
  tx: Sql,
  deferred: DirtyBatch['deferred'],
  incoming: SyncChanges,
  pushedInRound: Set<string>,
): Promise<void> {
  for (const table of keysOf(deferred)) {
    const rows = (incoming[table] ?? []) as { id: string; rev?: number }[];
    const revs = new Map(rows.map(({ id, rev }) => [id, rev ?? 0]));
    const ids = [...revs.keys()].filter((id) => !pushedInRound.has(`${table}:${id}`));
    await cleanUntouched(
      tx,
      table,
      ids,
      deferred[table],
      (row) => row.dirty !== SENT_AGAIN && row.rev < revs.get(row.id)!,
    );
  }
}

/**
 * The family had such a row already, which takes the place of this phone's. One that was changed again
 * meanwhile stays until it meets the other, so that the change is sent.
 */
export async function adoptRowIds(
  tx: Sql,
  table: 'family_books' | 'goals',
  ids: Record<string, string> = {},
  { prints, deferred }: DirtyBatch,
): Promise<void> {
  const pairs = Object.entries(ids).filter(([from, to]) => from !== to);
  if (pairs.length === 0) return;
  await tx.run(`DELETE FROM ${table} WHERE dirty = 0 AND id IN (SELECT value FROM json_each(?))`, [
    JSON.stringify(pairs.map(([from]) => from)),
  ]);
  const known = new Map([...(prints[table] ?? []), ...(deferred[table] ?? [])]);
  await cleanUntouched(
    tx,
    table,
    pairs.map(([, to]) => to),
    known,
  );
}
