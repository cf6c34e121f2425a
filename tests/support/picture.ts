/*
 * Measures a picture with `sharp`, lets `plan` choose crop, size and quality from that, and writes
 * the result as a new JPEG beside the test's database. The source file stays as it was.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';

import sharp from 'sharp';

import { type EditedPicture, type PictureEdit, type PictureSize } from '@/platform/picture';
import { UnreadablePicture } from '@/platform/unreadable-picture';

import { databaseFolder } from './sqlite';

/** Cuts and encodes real pictures, as the phone does. */
export async function editPicture(
  uri: string,
  plan: (size: PictureSize) => PictureEdit,
): Promise<EditedPicture> {
  const path = uri.replace('file://', '');
  const whole = await sharp(path)
    .metadata()
    .catch((failure) => {
      // Only a failure to read the metadata becomes this error. One that shows up later, while
      // cutting or encoding, is thrown as `sharp` gives it.
      throw new UnreadablePicture(String(failure));
    });
  const { crop, width, height, quality } = plan({ width: whole.width!, height: whole.height! });
  const picture = sharp(path);
  // The crop comes before the resizing, since `plan` chose it from the size of the whole picture.
  if (crop) {
    const { originX: left, originY: top, ...size } = crop;
    picture.extract({ left, top, ...size });
  }
  if (width || height) picture.resize({ width, height });
  // `sharp` takes whole numbers up to 100, so a quality of 0.8 becomes 80.
  const { data, info } = await picture
    .jpeg({ quality: Math.round(quality * 100) })
    .toBuffer({ resolveWithObject: true });
  const edited = join(databaseFolder(), `edited-${Math.random()}.jpg`);
  await writeFile(edited, data);
  return {
    uri: `file://${edited}`,
    width: info.width,
    height: info.height,
    base64: data.toString('base64'),
  };
}
