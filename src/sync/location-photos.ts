import { uploadLocationPhoto } from '@/api/book-photos';
import { ApiError } from '@/api/errors';
import { isResting, restAfter } from '@/api/resting';
import { readLocalPhoto } from '@/lib/location-photo-files';
import { currentScopeEpoch } from '@/lib/scope';
import {
  forgetLocalPhoto,
  listPendingLocationPhotos,
  markLocationPhotoGaveUp,
  markLocationPhotoUploaded,
  type PendingPhoto,
} from '@/store/location-photos';

/** Statuses that mean that the service will never take the picture. */
const REFUSED = [400, 413, 415, 422];

let attempt: { epoch: number; ended: Promise<void> } | null = null;

/**
 * Sends the pictures whose place the service already knows. One that can't be sent waits for a
 * later sync, unless the service has refused it for good. Calls at the same time share one attempt.
 * After a change of account or family, a new one begins.
 */
export function pushLocationPhotos(): Promise<void> {
  const epoch = currentScopeEpoch();
  if (attempt?.epoch === epoch) return attempt.ended;
  const ended = pushAll(epoch).finally(() => {
    if (attempt?.ended === ended) attempt = null;
  });
  attempt = { epoch, ended };
  return ended;
}

async function pushAll(epoch: number): Promise<void> {
  const tried = new Set<string>();
  for (;;) {
    // While a picture is on its way, others may be taken or deleted.
    const waiting = await listPendingLocationPhotos();
    const next = waiting.find(({ location_id: id }) => !tried.has(id) && !isResting(id));
    if (!next || epoch !== currentScopeEpoch()) return;
    tried.add(next.location_id);
    if (!(await push(next))) return;
  }
}

/** Returns whether it makes sense to try the next picture as well. */
async function push({ location_id: id, image }: PendingPhoto): Promise<boolean> {
  try {
    const picture = image || (await readLocalPhoto(id));
    if (!picture) {
      await forgetLocalPhoto(id);
      return true;
    }
    await uploadLocationPhoto(id, picture);
  } catch (error) {
    if (!(error instanceof ApiError)) return true;
    restAfter(id, error);
    const { status } = error;
    if (REFUSED.includes(status)) {
      console.warn('[sync] 位置照片被拒，不再补传', id, status);
      await markLocationPhotoGaveUp(id);
    }
    return status !== 401 && status !== 403;
  }
  await markLocationPhotoUploaded(id);
  return true;
}
