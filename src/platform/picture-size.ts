import { Image } from 'expo-image';

import { type PhotoSource } from './photo-source';
import { type PictureSize } from './picture';

/**
 * Loads a picture to learn its size, without showing it. The picture stays in the images' cache.
 */
export async function pictureSize(source: PhotoSource): Promise<PictureSize> {
  const picture = await Image.loadAsync(source);
  const { width, height } = picture;
  picture.release();
  return { width, height };
}
