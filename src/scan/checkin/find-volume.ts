/*
 * Recognises a volume of a set by its cover and picks it in the form of the open check-in.
 * `findVolume` takes the photos and tells of failures; `recognise` matches each photo within the
 * set. A match is picked and the camera goes back to barcodes, while a miss offers that in a
 * banner.
 */
import { matchCover } from '@/api/scanning';
import { feelLightImpact, feelSuccess } from '@/platform/haptics';
import { type PhotoOrigin } from '@/platform/picker';
import { currentStrings } from '@/strings';

import { type CoverPhoto, takeCovers } from '../camera/take-photo';
import { hideBanner, showBanner, tellFailure, whileBusy } from '../camera/tell';
import { setCapture } from '../visit/capture';
import { type CheckinForm } from '../visit/state';
import { type Visit } from '../visit/visit';

const MISS_MS = 4000;

export const patchForm = (visit: Visit, change: Partial<CheckinForm>): void =>
  visit.put({ form: { ...visit.get().form, ...change } });

/** Finds the volume in hand by its cover; the open check-in waits for it. */
export async function findVolume(visit: Visit, from: PhotoOrigin): Promise<void> {
  if (!visit.get().sheets.checkin) return;
  try {
    await takeCovers(visit, from, (photo) => recognise(visit, photo));
  } catch (error) {
    tellFailure(visit, error);
  }
}

async function recognise(visit: Visit, { base64 }: CoverPhoto): Promise<void> {
  // Looked up again, as the sheet may have closed while the photo was taken.
  const confirm = visit.get().sheets.checkin;
  if (!confirm) return;
  const { scan: t } = currentStrings();
  feelLightImpact();
  const matching = visit.guard(matchCover(base64, { parentId: confirm.book.id }));
  const { candidates } = await whileBusy(visit, t.volMatching, matching);
  const found = candidates.find(({ book_id: id }) =>
    confirm.volumes.some((volume) => volume.id === id),
  );
  const volumeId = found?.book_id ?? null;
  // Read after the wait, so that picks made meanwhile aren't overwritten. The photo is kept even
  // without a match, because submitting may still use it as a cover.
  const { photos, picks } = visit.get().form;
  patchForm(visit, { photos: [...photos, { base64, volumeId }] });
  if (!volumeId) {
    showBanner(visit, candidates.length > 0 ? t.volNotInSet : t.volNoMatch, MISS_MS, {
      label: t.volManualPick,
      onPress: () => setCapture(visit, 'barcode'),
    });
    return;
  }
  patchForm(visit, {
    recognizedId: volumeId,
    picks: picks.includes(volumeId) ? picks : [...picks, volumeId],
  });
  feelSuccess();
  hideBanner(visit);
  setCapture(visit, 'barcode');
}
