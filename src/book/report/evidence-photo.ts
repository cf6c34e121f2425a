import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';

export const EVIDENCE_MAX_EDGE = 1600;
export const MOST_EVIDENCE = 4;

export type EvidencePhoto = string | null | { error: 'camera_perm' | 'library_perm' | 'failed' };

/** A photo as base64 JPEG; null when the user took none. */
export async function pickEvidencePhoto(from: PhotoOrigin = 'camera'): Promise<EvidencePhoto> {
  try {
    const picked = await pickPhotos(from);
    if (picked.kind !== 'ok') {
      if (picked.kind === 'cancelled') return null;
      return { error: from === 'camera' ? 'camera_perm' : 'library_perm' };
    }
    const { base64 } = await editPicture(picked.photos[0]!.uri, ({ width, height }) => {
      const quality = 0.8;
      if (Math.max(width, height) <= EVIDENCE_MAX_EDGE) return { quality };
      return width >= height
        ? { width: EVIDENCE_MAX_EDGE, quality }
        : { height: EVIDENCE_MAX_EDGE, quality };
    });
    return base64;
  } catch {
    return { error: 'failed' };
  }
}
