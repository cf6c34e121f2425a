import { withLongest } from '@/lib/with-longest';
import { editPicture } from '@/platform/picture';

import { type CoverCrop } from '../cover/crop-quad';
import { rectifyQuadLocal } from '../cover/on-device';
import { type CroppedCoverShot } from './shots';

const QUALITY = 0.9;

export interface RawShot {
  uri: string;
  width: number;
  height: number;
}

export async function prepareRawShot(photo: string): Promise<RawShot> {
  const { uri, width, height } = await editPicture(photo, withLongest(1600, QUALITY));
  return { uri, width, height };
}

/**
 * Cuts the cover out of its photo. An askew cover is straightened here if the device can do that;
 * otherwise its corners are sent along.
 */
export async function applyCropToCover(raw: RawShot, crop: CoverCrop): Promise<CroppedCoverShot> {
  const { quad, sourceQuad } = crop;
  const shot = { rawUri: raw.uri, rawWidth: raw.width, rawHeight: raw.height, sourceQuad };
  const upright = quad && (await rectifyQuadLocal(raw.uri, sourceQuad));
  if (upright) return { ...shot, uri: upright };
  const { uri } = await editPicture(raw.uri, () => ({ crop, quality: QUALITY }));
  return { ...shot, uri, quad };
}
