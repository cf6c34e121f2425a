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

/** Sends the pictures of places that the service knows by now; what fails for now waits. */
export async function pushLocationPhotos(): Promise<void> {
  const epoch = currentScopeEpoch();
  for (const photo of await listPendingLocationPhotos()) {
    const goesOn = await push(photo);
    if (!goesOn || epoch !== currentScopeEpoch()) return;
  }
}

async function push({ location_id: id, image }: PendingPhoto): Promise<boolean> {
  let status: number | null = null;
  try {
    const picture = image || (await readLocalPhoto(id));
    if (picture) await uploadLocationPhoto(id, picture);
    else await forgetLocalPhoto(id);
    if (!picture) return true;
  } catch (error) {
    if (!(error instanceof ApiError)) return true;
    status = error.status;
  }
  if (status === null) await markLocationPhotoUploaded(id);
  else if (REFUSED.includes(status)) {
    console.warn('[sync] 位置照片被拒，不再补传', id, status);
    await markLocationPhotoGaveUp(id);
  }
  return status !== 401 && status !== 403;
}
