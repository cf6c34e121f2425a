import { type SyncChanges } from '@/api/wire/sync';
import { type Sql } from '@/store/db';
import { type DirtyBatch, SENT_AGAIN } from '@/store/dirty-rows';
import { cleanUntouched, keysOf } from '@/store/sent-rows';

/**
 * Changed rows that found no room in the push go out with a later one. But if the answer brings a
 * newer revision of such a row, this phone's change is dropped.
 */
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
 * The family already had a row for the same book or child, which takes the place of this phone's.
 * If this phone's row has changed since it was sent, it stays until `applyRemoteRows` joins the
 * two, so that the change is sent as well.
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
