import { pickPhotos } from '@/platform/picker';
import { editPicture, type PictureEdit, type PictureSize } from '@/platform/picture';

export const MOST_SCREENSHOTS = 3;
const LONGEST_SIDE = 1600;

/** Shrinks a picture whose longer side has more than `LONGEST_SIDE` pixels. */
function screenshotEdit({ width, height }: PictureSize): PictureEdit {
  const quality = 0.8;
  if (width >= height) return width > LONGEST_SIDE ? { width: LONGEST_SIDE, quality } : { quality };
  return height > LONGEST_SIDE ? { height: LONGEST_SIDE, quality } : { quality };
}

/** Pictures ready to be sent; null when the app may not see the phone's photos. */
export async function pickScreenshots(limit: number): Promise<string[] | null> {
  const picked = await pickPhotos('library', { limit });
  if (picked.kind !== 'ok') return picked.kind === 'denied' ? null : [];
  const taken: string[] = [];
  for (const { uri } of picked.photos) {
    const { base64 } = await editPicture(uri, screenshotEdit);
    if (base64) taken.push(base64);
  }
  return taken;
}
