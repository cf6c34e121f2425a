import sharp from 'sharp';

import { straighten, uprightSize } from '@/platform/straighten';

import { type Fields } from '../../core/fields';
import { invalidImage } from '../../core/photos';
import { Refusal } from '../../core/refusal';

const isCorner = (value: unknown): value is [number, number] =>
  Array.isArray(value) &&
  value.length === 2 &&
  value.every((side) => typeof side === 'number' && side >= 0 && side <= 1);

/**
 * The corners of a cover on its photo, which a phone sends if it couldn't straighten
 * the photo itself.
 */
export const readCorners = (body: Fields) => cornersOf(body.raw('quad'));

export function cornersOf(sent: unknown) {
  if (sent === undefined || sent === null) return null;
  if (!Array.isArray(sent) || sent.length !== 4 || !sent.every(isCorner)) {
    throw new Refusal(400, 'invalid_field', { field: 'quad' });
  }
  return sent.map(([x, y]) => ({ x, y }));
}

export async function straightenCover(
  image: Buffer,
  corners: ReturnType<typeof cornersOf>,
): Promise<Buffer> {
  if (!corners) return image;
  try {
    const { data, info } = await sharp(image)
      .ensureAlpha()
      .raw()
      .toBuffer({ resolveWithObject: true });
    const size = uprightSize(corners, info);
    const upright = straighten({ ...info, data }, corners, size);
    return await sharp(upright, { raw: { ...size, channels: 4 } })
      .flatten()
      .jpeg({ quality: 92 })
      .toBuffer();
  } catch {
    return invalidImage();
  }
}
