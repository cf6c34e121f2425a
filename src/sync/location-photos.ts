import { uploadLocationPhoto } from '@/api/book-photos';
import { ApiError } from '@/api/errors';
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

/** A proxy that finds a picture too large would do so again, and every sync would wait for that. */
const REST_MS = 3_600_000;
const restsUntil = new Map<string, number>();

/** Sends the pictures of places that the service knows by now; what fails for now waits. */
export async function pushLocationPhotos(): Promise<void> {
  const epoch = currentScopeEpoch();
  for (const photo of await listPendingLocationPhotos()) {
    if (Date.now() < (restsUntil.get(photo.location_id) ?? 0)) continue;
    const goesOn = await push(photo);
    if (!goesOn || epoch !== currentScopeEpoch()) return;
  }
}

/** Answers whether the next one may be tried too. */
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
    const { status, reason } = error;
    if (reason === 'stranger') restsUntil.set(id, Date.now() + REST_MS);
    if (REFUSED.includes(status)) {
      console.warn('[sync] 位置照片被拒，不再补传', id, status);
      await markLocationPhotoGaveUp(id);
    }
    return status !== 401 && status !== 403;
  }
  await markLocationPhotoUploaded(id);
  return true;
}
