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

/**
 * Sends the pictures whose place the service already knows. One that can't be sent waits for a
 * later sync, unless the service has refused it for good.
 */
export async function pushLocationPhotos(): Promise<void> {
  const epoch = currentScopeEpoch();
  for (const photo of await listPendingLocationPhotos()) {
    if (isResting(photo.location_id)) continue;
    const goesOn = await push(photo);
    if (!goesOn || epoch !== currentScopeEpoch()) return;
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
