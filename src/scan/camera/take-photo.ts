import { type CoverFrameRect, shrinkCoverShot } from '@/jobs/scan-pictures';
import { type PhotoOrigin, pickPhotos } from '@/platform/picker';
import { currentStrings } from '@/strings';

import { type CameraPage } from './camera-page';
import { showBanner } from './tell';

const QUALITY = 0.5;

export interface CoverPhoto {
  /** The small picture that is sent, cut to the frame if there is one. */
  base64: string;
  uri: string;
  frame?: CoverFrameRect | null;
}

/** One capture at a time; a second tap on the shutter takes no second photo. */
export async function oneCapture<T>(
  page: CameraPage,
  capture: () => Promise<T>,
): Promise<T | null> {
  if (page.isCapturing) return null;
  page.isCapturing = true;
  try {
    return await capture();
  } finally {
    page.isCapturing = false;
  }
}

/** Photographs the cover in the camera's frame. */
const shootCover = (page: CameraPage): Promise<CoverPhoto[] | null> =>
  oneCapture(page, async () => {
    const frame = await page.views.coverFrame();
    const photo = await page.views.camera()?.takePictureAsync({ quality: QUALITY });
    const base64 = photo?.uri ? await shrinkCoverShot(photo.uri, frame) : null;
    return photo && base64 ? [{ base64, uri: photo.uri, frame }] : [];
  });

/** Photographs a cover, or lets the user pick some; `take` gets each as soon as it is ready. */
export async function takeCovers(
  page: CameraPage,
  from: PhotoOrigin,
  take: (photo: CoverPhoto) => unknown,
  { limit = 1, denied = currentStrings().needLibraryPerm } = {},
): Promise<void> {
  if (from === 'camera') {
    for (const photo of (await shootCover(page)) ?? []) await take(photo);
    return;
  }
  const picked = await pickPhotos('library', { quality: QUALITY, limit });
  if (picked.kind === 'denied') showBanner(page, denied);
  if (picked.kind !== 'ok') return;
  for (const { uri } of picked.photos) {
    const base64 = await shrinkCoverShot(uri);
    if (!base64) continue;
    // In a browser a picked photo's address is lost with the page, so the picture itself is kept.
    await take({ base64, uri: uri.startsWith('blob:') ? `data:image/jpeg;base64,${base64}` : uri });
  }
}
