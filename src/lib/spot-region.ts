import { parseJson } from './json';

/** A box on a photo, in fractions of the photo's width and height. */
export interface SpotRegion {
  x: number;
  y: number;
  w: number;
  h: number;
}

const SMALLEST = 0.01;

const toThousandths = (value: number) => Math.round(Math.min(1, Math.max(0, value)) * 1000) / 1000;

/** The box as it is stored, cut off at the edges of the photo. */
export function encodeRegion(region: SpotRegion): string {
  const x = toThousandths(region.x);
  const y = toThousandths(region.y);
  const w = toThousandths(Math.min(region.w, 1 - x));
  const h = toThousandths(Math.min(region.h, 1 - y));
  return JSON.stringify({ x, y, w, h });
}

export function parseRegion(text: string | null): SpotRegion | null {
  const raw = parseJson(text) as Record<string, unknown> | null;
  if (!raw) return null;
  const [x, y, w, h] = [raw.x, raw.y, raw.w, raw.h].map((value) => Number(value ?? NaN)) as [
    number,
    number,
    number,
    number,
  ];
  const isInside = [x, y, w, h].every((value) => value >= 0 && value <= 1);
  return isInside && w >= SMALLEST && h >= SMALLEST ? { x, y, w, h } : null;
}
