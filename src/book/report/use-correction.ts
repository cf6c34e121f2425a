import { useState } from 'react';

import { type PhotoOrigin } from '@/platform/picker';
import { useStrings } from '@/ui/use-strings';

import { type BookField, collectCorrection, isPublicationField } from './correction';
import { useEvidence } from './use-evidence';

const NOTHING = {
  /** In the order in which they were ticked. */
  ticked: [] as BookField[],
  /** Kept when a field is unticked. */
  typed: {} as Partial<Record<BookField, string>>,
  showsFields: false,
  showsPublication: false,
  /** The ticked field that still lacks a value. */
  flagged: null as BookField | null,
};

export type CorrectionState = ReturnType<typeof useCorrection>;

/** What the user has entered into the form for corrections, with the photos that prove it. */
export function useCorrection(readsPhotos: boolean) {
  const { reportModal: t, byHand } = useStrings();
  const [entries, setEntries] = useState(NOTHING);
  const { photos, error, ...evidence } = useEvidence(t.evidenceFailed);
  const change = (part: Partial<typeof NOTHING>) => {
    evidence.setError(null);
    setEntries((was) => ({ ...was, ...part }));
  };
  return {
    entries,
    change,
    error,
    forgiveError: () => evidence.setError(null),
    /** Null when the service can't read photos. */
    photos: readsPhotos ? photos : null,
    async addPhoto(from: PhotoOrigin) {
      // The service can read a missing value from the photo, so no field stays marked.
      if (await evidence.add(from)) change({ flagged: null });
    },
    removePhoto: evidence.remove,
    clear() {
      setEntries(NOTHING);
      evidence.clear();
    },
    /** The finished correction. Null if something is missing, which the form then says. */
    finish() {
      const correction = collectCorrection(entries.ticked, entries.typed, photos.length > 0);
      if (!('lacks' in correction)) return { ...correction, photos };
      const { lacks } = correction;
      if (!lacks) evidence.setError(readsPhotos ? t.needFields : byHand.correctDesc);
      else {
        const showsPublication = entries.showsPublication || isPublicationField(lacks);
        change({ flagged: lacks, showsFields: true, showsPublication });
      }
      return null;
    },
  };
}
