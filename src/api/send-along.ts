import { getDb } from '@/store/db';
import { collectDirtyWithPrints, collectPendingBooks } from '@/store/dirty-rows';
import { kvGet } from '@/store/kv';
import { namePush } from '@/store/push-names';
import { settlePushed } from '@/store/sent-rows';

import { isFinal, unreachable } from './errors';
import { request } from './request';
import { getServerUrl } from './server';
import { NOTHING_NEW, type SyncRequest, type SyncResponse } from './wire/sync';

const ROWS_AT_ONCE = 500;

async function send(token: string, body: SyncRequest): Promise<SyncResponse['push_revs']> {
  const sending = { method: 'POST', auth: false, token, body, timeoutMs: 60_000 } as const;
  try {
    const answer = await request<SyncResponse | null>('/sync', sending);
    if (!answer?.id_map) throw unreachable(await getServerUrl());
    return answer.push_revs;
  } catch (failure) {
    // What the service refuses for good is given up. Otherwise the phone could never go on in the
    // other family.
    if (!isFinal(failure)) throw failure;
    return undefined;
  }
}

/**
 * After this phone's family has become part of another one: sends the unsent changes there, before
 * the phone is wiped. It goes on until nothing is left, so changes that are made meanwhile go as
 * well.
 */
export async function sendAlong(token: string): Promise<void> {
  const db = await getDb();
  for (;;) {
    const batch = await collectDirtyWithPrints(ROWS_AT_ONCE);
    if (Object.keys(batch.changes).length === 0) return;
    const revs = await send(token, {
      since: NOTHING_NEW,
      heard: Number(await kvGet('sync_cursor')) || 0,
      tomb_since: NOTHING_NEW,
      changes: batch.changes,
      pending_books: await collectPendingBooks(),
      ...(await namePush()),
    });
    await db.withTransaction((tx) => settlePushed(tx, batch, revs));
  }
}
