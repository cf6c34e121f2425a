/*
 * Turns one photo from the camera or the library into a base64 JPEG, and returns refusals and
 * failures as values instead of throwing.
 */
import { withLongest } from '@/lib/with-longest';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';

export const MOST_EVIDENCE = 4;

type EvidencePhoto = string | null | { error: 'camera_perm' | 'library_perm' | 'failed' };

/** A photo as base64 JPEG; null when the user took none. */
export async function pickEvidencePhoto(from: PhotoOrigin = 'camera'): Promise<EvidencePhoto> {
  try {
    const picked = await pickPhotos(from);
    if (picked.kind !== 'ok') {
      if (picked.kind === 'cancelled') return null;
      return { error: from === 'camera' ? 'camera_perm' : 'library_perm' };
    }
    // Only the first photo is used. If the list were empty, this would throw and come back as
    // 'failed'.
    const { base64 } = await editPicture(picked.photos[0]!.uri, withLongest(1600, 0.8));
    return base64;
  } catch {
    return { error: 'failed' };
  }
}
