import { parseJson } from '@/lib/json';
import { withFilesNow } from '@/lib/moved-files';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { allIdsOf } from '@/sync';

import { sentShots, type Shots, type ShotsVariant } from './shots';

/*
 * Android may end the app while the system's camera is in front of it. What was photographed until
 * then is there again once the user comes back to it.
 */

const keysOf = (bookId: string, variant: ShotsVariant) =>
  allIdsOf(bookId).map((id) => `page_shots:${id}:${variant}`);

export async function keepShots(bookId: string, variant: ShotsVariant, shots: Shots) {
  // A browser's photos end with its page.
  const lasts = sentShots(shots).uris.every((uri) => uri.startsWith('file:'));
  if (lasts) await kvSet(keysOf(bookId, variant)[0]!, JSON.stringify(shots));
}

export async function keptShots(bookId: string, variant: ShotsVariant): Promise<Shots | null> {
  for (const key of keysOf(bookId, variant)) {
    const kept = await kvGet(key);
    if (kept) return parseJson(withFilesNow(kept)) as Shots | null;
  }
  return null;
}

export async function forgetShots(bookId: string, variant: ShotsVariant): Promise<void> {
  for (const key of keysOf(bookId, variant)) await kvDel(key);
}
