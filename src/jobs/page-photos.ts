import { withLongest } from '@/lib/with-longest';
import { editPicture } from '@/platform/picture';

/** The most photos that one submission takes. */
export const PAGE_EVIDENCE_MAX_PAGES = 10;
const shrunk = withLongest(1600, 0.85);

/** Photos of pages as they are sent, one after the other; null for one that can't be read. */
export async function preparePagePhotos(uris: string[]): Promise<(string | null)[]> {
  const images: (string | null)[] = [];
  for (const uri of uris) images.push((await editPicture(uri, shrunk)).base64 || null);
  return images;
}
