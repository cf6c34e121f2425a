import { saveCoverSample } from '@/api/book-photos';
import { ApiError } from '@/api/errors';
import { onLaterSync } from '@/jobs/on-synced';
import { syncFresh } from '@/sync';

import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

/**
 * The photo that a book was known by may become its cover. Nobody waits for it: without a connection
 * it goes off after the next sync.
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
