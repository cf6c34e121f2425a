/** Between the cards of lists, across and down. */
export const GRID_GAP = 10;
