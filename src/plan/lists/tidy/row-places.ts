/**
 * Where a dragged row would land: the place of the row whose middle is nearest to its own. The
 * places follow from the rows' heights, because browsers don't report that a row has only moved.
 */
export function landingAt(heights: readonly number[], from: number, moved: number): number {
  let end = 0;
  const middles = heights.map((height) => (end += height) - height / 2);
  const distances = middles.map((middle) => Math.abs(middle - middles[from]! - moved));
  return distances.indexOf(Math.min(...distances));
}

/** How far a row gives way to the dragged one. */
export function shiftOf(at: number, from: number, hover: number, height: number): number {
  if (from < at && at <= hover) return -height;
  return hover <= at && at < from ? height : 0;
}
