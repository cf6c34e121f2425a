import { parseJson } from '@/lib/json';

import { newId, type Sql } from './db';
import { kvDel, kvGet, kvSet } from './kv';

const UNACKED = 'sync_unacked';
const MOST_UNACKED = 8;
const ANSWERED = 'sync_answered';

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
  const named = [...(await readUnacked()), newId()].slice(-MOST_UNACKED);
  await kvSet(UNACKED, JSON.stringify(named));
  const answered = (await kvGet(ANSWERED)) ?? undefined;
  return { push_id: named.at(-1)!, unacked: named.slice(0, -1), answered };
}

export async function forgetPush(tx: Sql, id: string): Promise<void> {
  const left = (await readUnacked(tx)).filter((one) => one !== id);
  await kvSet(UNACKED, JSON.stringify(left), tx);
}

/** Called once the phone knows what became of all its pushes. `last` is the one just answered. */
export async function forgetPushes(tx: Sql, last?: string): Promise<void> {
  await kvDel(UNACKED, tx);
  if (last) await kvSet(ANSWERED, last, tx);
}
