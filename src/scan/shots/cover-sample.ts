import { saveCoverSample } from '@/api/book-photos';
import { ApiError } from '@/api/errors';
import { onLaterSync } from '@/jobs/on-synced';
import { syncFresh } from '@/sync';

import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

/**
 * Sends in the photo that a book was recognised by, which may become its cover. Nothing waits for
 * that; without a connection the photo is sent after a later sync.
 */
export async function keepCoverSample(
  visit: Visit,
  shot: ScanShot | null,
  bookId: string,
): Promise<void> {
  if (!shot?.base64) return;
  const source = shot.kind === 'cover' || shot.coverShot ? 'cover_shot' : 'scan_frame';
  try {
    const { cover_url: cover } = await visit.guard(saveCoverSample(bookId, shot.base64, source));
    if (cover) await syncFresh();
  } catch (error) {
    if (!(error instanceof ApiError) || error.status !== 0) return;
    const stop = onLaterSync(() => {
      stop();
      if (visit.live()) void keepCoverSample(visit, shot, bookId);
    });
  }
}
