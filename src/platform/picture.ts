import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

import { UnreadablePicture } from './unreadable-picture';

export interface PictureSize {
  width: number;
  height: number;
}

export interface PictureEdit {
  /** In pixels of the whole picture. */
  crop?: PictureSize & { originX: number; originY: number };
  /** The new size. If only one of the two is given, the other follows from the proportions. */
  width?: number;
  height?: number;
  /** Of the JPEG, up to 1. */
  quality: number;
}

export interface EditedPicture extends PictureSize {
  uri: string;
  base64: string | null;
}

/** Cuts, resizes and encodes a picture, as `plan` decides from its size. */
export async function editPicture(
  uri: string,
  plan: (size: PictureSize) => PictureEdit,
): Promise<EditedPicture> {
  const picture = ImageManipulator.manipulate(uri);
  const whole = await picture.renderAsync().catch((failure) => {
    throw new UnreadablePicture(String(failure));
  });
  const { crop, width, height, quality } = plan(whole);
  // Released early, since a camera's picture takes dozens of megabytes of memory.
  whole.release();
  if (crop) picture.crop(crop);
  if (width || height) picture.resize({ width, height });
  const edited = await picture.renderAsync();
  const saved = await edited.saveAsync({
    format: SaveFormat.JPEG,
    compress: quality,
    base64: true,
  });
  edited.release();
  picture.release();
  return { uri: saved.uri, width: saved.width, height: saved.height, base64: saved.base64 ?? null };
}
