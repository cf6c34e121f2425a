import { type SyncChanges, type SyncResponse } from '@/api/wire/sync';
import { type SqlRow } from '@/platform/sqlite-types';
import { type Sql } from '@/store/db';
import {
  type DirtyBatch,
  dirtyFingerprint,
  type Prints,
  type SyncedTable,
} from '@/store/dirty-rows';

import { raiseRevs } from './remote-rows';

type DirtyRow = SqlRow & { id: string; rev: number };

const keysOf = <T extends object>(of: T) => Object.keys(of) as (keyof T & string)[];

/** Rows that nobody has touched since the request was made have nothing left to send. */
async function cleanUntouched(
  tx: Sql,
  table: SyncedTable,
  ids: string[],
  prints: Prints | undefined,
  holds: (row: DirtyRow) => boolean = () => true,
): Promise<void> {
  if (!prints || ids.length === 0) return;
  const dirty = await tx.getAll<DirtyRow>(
    `SELECT * FROM ${table} WHERE dirty = 1 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(ids)],
  );
  const untouched = dirty.filter(
    (row) => prints.get(row.id) === dirtyFingerprint(row) && holds(row),
  );
  if (untouched.length === 0) return;
  await tx.run(`UPDATE ${table} SET dirty = 0 WHERE id IN (SELECT value FROM json_each(?))`, [
    JSON.stringify(untouched.map(({ id }) => id)),
  ]);
}

/** Takes over which rows the service has accepted, and under which revision. */
export async function settlePushed(
  tx: Sql,
  { changes, prints }: DirtyBatch,
  pushRevs: SyncResponse['push_revs'],
): Promise<void> {
  for (const table of keysOf(changes)) {
    await cleanUntouched(tx, table, [...prints[table]!.keys()], prints[table]);
  }
  const revs = new Map<string, [string, number][]>();
  for (const [key, rev] of Object.entries(pushRevs ?? {})) {
    const colon = key.indexOf(':');
    const table = key.slice(0, colon);
    if (colon < 1 || typeof rev !== 'number' || !Object.hasOwn(changes, table)) continue;
    revs.set(table, [...(revs.get(table) ?? []), [key.slice(colon + 1), rev]]);
  }
  for (const [table, known] of revs) await raiseRevs(tx, table, known);
}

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
    await cleanUntouched(tx, table, ids, deferred[table], (row) => row.rev < revs.get(row.id)!);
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
