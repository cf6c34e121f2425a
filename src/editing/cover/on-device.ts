import { type Point } from '@/book/cover/crop-quad';
import { coverOcr } from '@/platform/cover-ocr';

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
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), RECOGNITION_MS);
  });
  try {
    const text = await Promise.race([coverOcr.recognize(uri), tooLate]);
    return text?.length ? text : null;
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
  }
}
