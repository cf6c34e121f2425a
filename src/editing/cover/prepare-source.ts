import { editPicture } from '@/platform/picture';

const MOST_WIDE = 1600;

/** The photo as the cropper shows it, and as it is kept. */
export async function prepareCoverSource(uri: string) {
  const photo = await editPicture(uri, ({ width }) => ({
    width: width > MOST_WIDE ? MOST_WIDE : undefined,
    quality: 0.92,
  }));
  return { uri: photo.uri, width: photo.width, height: photo.height };
}
