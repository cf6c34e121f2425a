import { readLocalPhoto } from '@/lib/location-photo-files';
import { newId } from '@/store/db';
import { collectDirty, collectPendingBooks } from '@/store/dirty-rows';
import { listPendingLocationPhotos } from '@/store/location-photos';

import { isFinal } from './errors';
import { path, request } from './request';
import { uploadTimeoutMs } from './uploads';
import { NOTHING_NEW } from './wire/sync';

const ROWS_AT_ONCE = 500;

/**
 * Two families have become one: what waits to be sent from this phone belongs there too, and has to
 * go before the phone begins anew.
 */
export async function sendAlong(token: string): Promise<void> {
  const send = (to: string, body: object, timeoutMs: number) =>
    request(to, { method: 'POST', auth: false, token, body, timeoutMs }).catch((failure) => {
      // What the service will never take must not hold the phone back for ever.
      if (!isFinal(failure)) throw failure;
    });
  const push = (part: object) => {
    const since = { since: NOTHING_NEW, tomb_since: NOTHING_NEW };
    return send('/sync', { ...since, push_id: newId(), unacked: [], ...part }, 60_000);
  };
  const changes = Object.entries(await collectDirty());
  const pending_books = await collectPendingBooks();
  if (pending_books.length > 0) await push({ pending_books });
  for (const [table, rows] of changes) {
    for (let at = 0; at < rows.length; at += ROWS_AT_ONCE) {
      await push({ changes: { [table]: rows.slice(at, at + ROWS_AT_ONCE) } });
    }
  }
  for (const { location_id: id, image } of await listPendingLocationPhotos({ ofNewPlaces: true })) {
    const picture = image || (await readLocalPhoto(id));
    if (!picture) continue;
    const timeoutMs = uploadTimeoutMs([picture]);
    await send(path`/locations/${id}/photo`, { image_base64: picture }, timeoutMs);
  }
}
