import { parseJson } from '@/lib/json';

import { newId, type Sql } from './db';
import { kvDel, kvGet, kvSet } from './kv';

const UNACKED = 'sync_unacked';
const MOST_UNACKED = 8;
const FIRST_UNACKED = 'sync_first_unacked';

/** The ids of pushes whose answers may never have arrived. */
async function readUnacked(tx?: Sql): Promise<string[]> {
  const list = parseJson(await kvGet(UNACKED, tx));
  return Array.isArray(list) ? list.filter((id) => typeof id === 'string') : [];
}

/**
 * Gives the next push an id before it is sent. `unacked` are earlier ones without an answer, which
 * the service may have received all the same.
 */
export async function namePush() {
  const before = await readUnacked();
  const push_id = newId();
  if (before.length === 0) await kvSet(FIRST_UNACKED, push_id);
  const named = [...before, push_id].slice(-MOST_UNACKED);
  await kvSet(UNACKED, JSON.stringify(named));
  const first_unacked = (await kvGet(FIRST_UNACKED)) ?? undefined;
  return { push_id, unacked: named.slice(0, -1), first_unacked };
}

export async function forgetPush(tx: Sql, id: string): Promise<void> {
  const left = (await readUnacked(tx)).filter((one) => one !== id);
  await kvSet(UNACKED, JSON.stringify(left), tx);
}

/** Called once the phone knows what became of all its pushes. */
export const forgetPushes = (tx: Sql): Promise<void> => kvDel(UNACKED, tx);
