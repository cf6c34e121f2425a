export const CARD_HEAD = 52;
export const CARD_MARGIN = 12;
export const GRID_GAP = 12;

/** So much of a row that is cut off says that there is more below. */
const HINT = 0.6;
const LEAST_HINT = 0.35;
const MOST_HINT = 0.75;

interface GridRoom {
  /** For the card with its head; null while that is being measured. */
  available: number | null;
  content: number;
  tile: number;
}

/**
 * How tall the grid of bookcases may be; none lets it be as tall as it is. A grid that has to scroll
 * ends in the middle of a row.
 */
export function gridHeight({ available, content, tile }: GridRoom): number | undefined {
  if (available === null) return undefined;
  const space = available - CARD_HEAD - CARD_MARGIN;
  // What is left beside an open card on a low screen may be no room at all: then the page scrolls.
  if (space <= LEAST_HINT * tile || content <= space + 1) return undefined;
  if (tile <= 0) return space;
  const pitch = tile + GRID_GAP;
  const full = Math.floor(space / pitch);
  const rest = space - full * pitch;
  if (rest > MOST_HINT * tile) return full * pitch + HINT * tile;
  return rest < LEAST_HINT * tile ? (full - 1) * pitch + HINT * tile : space;
}
