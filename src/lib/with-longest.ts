import { type PictureEdit, type PictureSize } from '@/platform/picture';

/** Plans a picture whose longer side has at most so many pixels. */
export const withLongest =
  (most: number, quality: number) =>
  ({ width, height }: PictureSize): PictureEdit => {
    if (Math.max(width, height) <= most) return { quality };
    return width >= height ? { width: most, quality } : { height: most, quality };
  };
