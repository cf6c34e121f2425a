import { newId } from '@/store/db';
import { collectDirty, collectPendingBooks } from '@/store/dirty-rows';

import { request } from './request';

/** More than any page of changes brings. */
const NOTHING_NEW = Number.MAX_SAFE_INTEGER;

/**
 * Two families have become one: what waits to be sent from this phone belongs there too, and has to
 * go before the phone begins anew.
 */
export async function sendAlong(token: string): Promise<void> {
  const changes = await collectDirty();
  const pending_books = await collectPendingBooks();
  if (Object.keys(changes).length === 0 && pending_books.length === 0) return;
  const since = { since: NOTHING_NEW, tomb_since: NOTHING_NEW };
  const body = { ...since, push_id: newId(), unacked: [], changes, pending_books };
  await request('/sync', { method: 'POST', auth: false, token, body, timeoutMs: 60_000 });
}
