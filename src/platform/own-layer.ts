/** Phones draw what moves without being asked to. */
export const ownLayer = {};
