import { parseJson } from '@/lib/json';

import { newId, type Sql } from './db';
import { kvDel, kvGet, kvSet } from './kv';

const UNACKED = 'sync_unacked';
const MOST_UNACKED = 8;

/** The ids of pushes whose answers may never have arrived. */
async function readUnacked(tx?: Sql): Promise<string[]> {
  const list = parseJson(await kvGet(UNACKED, tx));
  return Array.isArray(list) ? list.filter((id) => typeof id === 'string') : [];
}

/**
 * Gives the next push an id before it is sent. `unacked` are earlier ones without an answer, which
 * the service may have received all the same.
 */
export async function namePush(): Promise<{ push_id: string; unacked: string[] }> {
  const named = [...(await readUnacked()), newId()].slice(-MOST_UNACKED);
  await kvSet(UNACKED, JSON.stringify(named));
  return { push_id: named.at(-1)!, unacked: named.slice(0, -1) };
}

export async function forgetPush(tx: Sql, id: string): Promise<void> {
  const left = (await readUnacked(tx)).filter((one) => one !== id);
  await kvSet(UNACKED, JSON.stringify(left), tx);
}

export const forgetPushes = (tx: Sql): Promise<void> => kvDel(UNACKED, tx);
