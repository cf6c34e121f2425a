/*
 * Keeps the evidence photos and one error text for a form. Adding clears the old error first, then
 * appends the photo, stays silent if the user cancelled, or sets the text for what went wrong.
 */
import { useState } from 'react';

import { type PhotoOrigin } from '@/platform/picker';
import { useStrings } from '@/ui/use-strings';

import { MOST_EVIDENCE, pickEvidencePhoto } from './evidence-photo';

/** The photos that go with a report, and why the last one couldn't be added. */
export function useEvidence(failed: string) {
  const t = useStrings();
  const [photos, setPhotos] = useState<string[]>([]);
  const [error, setError] = useState<string | null>(null);
  return {
    photos,
    error,
    setError,
    clear() {
      setPhotos([]);
      setError(null);
    },
    async add(from: PhotoOrigin): Promise<boolean> {
      setError(null);
      const photo = await pickEvidencePhoto(from);
      if (!photo) return false;
      if (typeof photo === 'string') {
        // Builds on the latest list, which may have changed while the picker was open. Beyond the
        // maximum, the earlier photos are kept.
        setPhotos((before) => [...before, photo].slice(0, MOST_EVIDENCE));
        return true;
      }
      const texts = { camera_perm: t.needCameraPerm, library_perm: t.needLibraryPerm, failed };
      setError(texts[photo.error]);
      return false;
    },
    remove: (photo: number) => setPhotos((before) => before.filter((_, at) => at !== photo)),
  };
}
