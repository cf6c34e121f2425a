import { PREP_MAX_WIDTH } from '@/constants/metrics';
import { editPicture } from '@/platform/picture';

/** Copies a photo for the cropper, and shrinks it if it is large. */
export async function prepareCoverSource(uri: string) {
  const photo = await editPicture(uri, ({ width }) => ({
    width: width > PREP_MAX_WIDTH ? PREP_MAX_WIDTH : undefined,
    quality: 0.92,
  }));
  return { uri: photo.uri, width: photo.width, height: photo.height };
}
