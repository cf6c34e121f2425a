import { editPicture, type PictureEdit, type PictureSize } from '@/platform/picture';

/** The most photos that one submission takes. */
export const PAGE_EVIDENCE_MAX_PAGES = 10;
const PAGE_MAX_WIDTH = 1600;

function shrunk({ width, height }: PictureSize): PictureEdit {
  const quality = 0.85;
  if (Math.max(width, height) <= PAGE_MAX_WIDTH) return { quality };
  return width >= height ? { width: PAGE_MAX_WIDTH, quality } : { height: PAGE_MAX_WIDTH, quality };
}

/** Photos of pages as they are sent, one after the other; null for one that can't be read. */
export async function preparePagePhotos(uris: string[]): Promise<(string | null)[]> {
  const images: (string | null)[] = [];
  for (const uri of uris) images.push((await editPicture(uri, shrunk)).base64 || null);
  return images;
}
