export const CARD_HEAD = 52;
export const CARD_MARGIN = 12;
export const GRID_GAP = 12;

/** The share of the last row that shows when the grid has to scroll, and the limits for it. */
const HINT = 0.6;
const LEAST_HINT = 0.35;
const MOST_HINT = 0.75;

interface GridRoom {
  /** The room for the whole card, with its head; null until it has been measured. */
  available: number | null;
  content: number;
  tile: number;
}

/**
 * How tall the grid of bookcases may be; undefined lets it take all the height that it needs. A
 * grid that has to scroll ends in the middle of a row, as a sign that there is more below.
 */
export function gridHeight({ available, content, tile }: GridRoom): number | undefined {
  if (available === null) return undefined;
  const space = available - CARD_HEAD - CARD_MARGIN;
  // On a low screen, the open card of the lenders may leave no room for the grid. Then the grid
  // takes its full height, and the whole page scrolls.
  if (space <= LEAST_HINT * tile || content <= space + 1) return undefined;
  if (tile <= 0) return space;
  const pitch = tile + GRID_GAP;
  const full = Math.floor(space / pitch);
  const rest = space - full * pitch;
  if (rest > MOST_HINT * tile) return full * pitch + HINT * tile;
  return rest < LEAST_HINT * tile ? (full - 1) * pitch + HINT * tile : space;
}
