/** The distance between the positions of two neighbours in a list. */
export const POSITION_STEP = 1000;
