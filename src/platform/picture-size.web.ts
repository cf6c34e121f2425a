/*
 * Measures a picture by decoding it in an image element that never joins the page.
 */
import { type PhotoSource } from './photo-source';
import { type PictureSize } from './picture';

export async function pictureSize({ uri }: PhotoSource): Promise<PictureSize> {
  const picture = new Image();
  picture.src = uri;
  await picture.decode();
  return { width: picture.naturalWidth, height: picture.naturalHeight };
}
