export interface RowPlace {
  top: number;
  height: number;
}

/** Where a dragged row would land: the place of the row whose middle is nearest to its own. */
export function landingAt(
  places: readonly (RowPlace | undefined)[],
  from: number,
  moved: number,
): number {
  const dragged = places[from];
  if (!dragged) return from;
  const middle = dragged.top + dragged.height / 2 + moved;
  let nearest = { at: from, distance: Infinity };
  places.forEach((place, at) => {
    if (!place) return;
    const distance = Math.abs(place.top + place.height / 2 - middle);
    if (distance < nearest.distance) nearest = { at, distance };
  });
  return nearest.at;
}

/** How far a row gives way to the dragged one. */
export function shiftOf(at: number, from: number, hover: number, height: number): number {
  if (from < at && at <= hover) return -height;
  return hover <= at && at < from ? height : 0;
}
