/** The number itself, or the limit that it lies beyond. */
export const clamp = (value: number, min: number, max: number): number =>
  Math.min(max, Math.max(min, value));
