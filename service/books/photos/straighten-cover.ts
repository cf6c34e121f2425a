import sharp from 'sharp';

import { invalidImage } from '../../core/photos';
import { Refusal } from '../../core/refusal';
import { straighten, uprightSize } from './straighten';

const isCorner = (value: unknown): value is [number, number] =>
  Array.isArray(value) &&
  value.length === 2 &&
  value.every((side) => typeof side === 'number' && side >= 0 && side <= 1);

/**
 * Cuts a cover out of its photo and straightens it. `quad` has the cover's corners, as the app has
 * sent them. Without corners, the cover stands upright already.
 */
export async function straightenCover(image: Buffer, quad: unknown): Promise<Buffer> {
  if (quad === undefined || quad === null) return image;
  if (!Array.isArray(quad) || quad.length !== 4 || !quad.every(isCorner)) {
    throw new Refusal(400, 'invalid_field', { field: 'quad' });
  }
  const corners = quad.map(([x, y]) => ({ x, y }));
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
