import { newId } from '@/store/db';
import { collectDirty, collectPendingBooks } from '@/store/dirty-rows';

import { isFinal } from './errors';
import { request } from './request';

/** More than any page of changes brings. */
const NOTHING_NEW = Number.MAX_SAFE_INTEGER;
const ROWS_AT_ONCE = 500;

/**
 * Two families have become one: what waits to be sent from this phone belongs there too, and has to
 * go before the phone begins anew.
 */
export async function sendAlong(token: string): Promise<void> {
  const send = async (part: object) => {
    const since = { since: NOTHING_NEW, tomb_since: NOTHING_NEW };
    const body = { ...since, push_id: newId(), unacked: [], ...part };
    const sent = request('/sync', { method: 'POST', auth: false, token, body, timeoutMs: 60_000 });
    // What the service will never take must not hold the phone back for ever.
    await sent.catch((failure) => {
      if (!isFinal(failure)) throw failure;
    });
  };
  const changes = Object.entries(await collectDirty());
  const pending_books = await collectPendingBooks();
  if (pending_books.length > 0) await send({ pending_books });
  for (const [table, rows] of changes) {
    for (let at = 0; at < rows.length; at += ROWS_AT_ONCE) {
      await send({ changes: { [table]: rows.slice(at, at + ROWS_AT_ONCE) } });
    }
  }
}
