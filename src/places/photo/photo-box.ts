import { type SpotRegion } from '@/lib/spot-region';

export interface Size {
  w: number;
  h: number;
}

/** In pixels on the screen. */
export interface Box extends Size {
  x: number;
  y: number;
}

export interface PhotoFrame {
  /** Only used without a `cover`. */
  width?: number;
  /** A photo that would be taller gets narrower. */
  maxHeight?: number;
  /** A box that the photo fills or fits into, as `fit` says. What reaches beyond it is cut off. */
  cover?: Size;
  fit?: 'cover' | 'contain';
  offsetY?: number;
}

/** The size at which the photo is shown, and its place in the frame. */
export function placePhoto(
  aspect: number,
  { width = 0, maxHeight = Infinity, cover, fit = 'cover', offsetY = 0 }: PhotoFrame,
): Box {
  if (cover) {
    const byWidth = cover.w / cover.h > aspect === (fit === 'cover');
    const w = byWidth ? cover.w : cover.h * aspect;
    const h = byWidth ? cover.w / aspect : cover.h;
    return { x: (cover.w - w) / 2, y: (cover.h - h) / 2 + offsetY, w, h };
  }
  const h = Math.min(width / aspect, maxHeight);
  return { x: 0, y: offsetY, w: h < width / aspect ? h * aspect : width, h };
}

export const toBox = ({ x, y, w, h }: SpotRegion, photo: Size): Box => ({
  x: x * photo.w,
  y: y * photo.h,
  w: w * photo.w,
  h: h * photo.h,
});

export const toRegion = ({ x, y, w, h }: Box, photo: Size): SpotRegion => ({
  x: x / photo.w,
  y: y / photo.h,
  w: w / photo.w,
  h: h / photo.h,
});

/** Rounds to whole pixels, so that no gap shows between the box and the dark areas around it. */
export function snapped({ x, y, w, h }: Box): Box {
  const [left, top] = [Math.round(x), Math.round(y)];
  return { x: left, y: top, w: Math.round(x + w) - left, h: Math.round(y + h) - top };
}
