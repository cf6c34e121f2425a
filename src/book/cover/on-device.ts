import { within } from '@/lib/within';
import { coverOcr } from '@/platform/cover-ocr';

import { type Point } from './crop-quad';

const RECOGNITION_MS = 1500;

/** The upright picture of what lies between four corners; null where the device can't make it. */
export async function rectifyQuadLocal(
  uri: string,
  quad: readonly Point[] | null | undefined,
): Promise<string | null> {
  if (quad?.length !== 4) return null;
  try {
    const corners = quad.flatMap(({ x, y }) => [x, y]);
    return (await coverOcr?.rectifyQuad?.(uri, corners)) || null;
  } catch {
    return null;
  }
}

/** The text on a cover; null where the device can't read it, or takes too long. */
export async function recognizeCover(uri: string): Promise<string | string[] | null> {
  if (!coverOcr?.recognize) return null;
  try {
    const text = await within(RECOGNITION_MS, coverOcr.recognize(uri), null);
    return text?.length ? text : null;
  } catch {
    return null;
  }
}
