/** Positions leave room, so that two phones offline do not overwrite each other's order. */
export const POSITION_STEP = 1000;
