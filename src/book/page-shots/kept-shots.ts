import { keepPagePhotos, photosNow } from '@/jobs/page-photos';
import { parseJson } from '@/lib/json';
import { withFilesNow } from '@/lib/moved-files';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { allIdsOf } from '@/sync';

import { sentShots, type Shots, type ShotsVariant } from './shots';

/*
 * Android may end the app while the system's camera is open, and every phone may end a browser's
 * page in the background. So the photos taken so far are kept until the user comes back.
 */

const keysOf = (bookId: string, variant: ShotsVariant) =>
  allIdsOf(bookId).map((id) => `page_shots:${id}:${variant}`);

export async function keepShots(bookId: string, variant: ShotsVariant, shots: Shots) {
  await kvSet(keysOf(bookId, variant)[0]!, JSON.stringify(shots));
  await keepPagePhotos([...sentShots(shots).uris, ...(shots.cover ? [shots.cover.rawUri] : [])]);
}

async function shotsNow({ pages, cover, colophon }: Shots): Promise<Shots> {
  const [uri, rawUri] = await photosNow(cover ? [cover.uri, cover.rawUri] : []);
  const [colophonNow = null] = await photosNow(colophon ? [colophon] : []);
  return {
    pages: await photosNow(pages),
    cover: cover && uri && rawUri ? { ...cover, uri, rawUri } : null,
    colophon: colophonNow,
  };
}

export async function keptShots(bookId: string, variant: ShotsVariant): Promise<Shots | null> {
  for (const key of keysOf(bookId, variant)) {
    const kept = await kvGet(key);
    const shots = kept && (parseJson(withFilesNow(kept)) as Shots | null);
    if (shots) return shotsNow(shots);
  }
  return null;
}

export async function forgetShots(bookId: string, variant: ShotsVariant): Promise<void> {
  for (const key of keysOf(bookId, variant)) await kvDel(key);
}
