/** Empty, since phones need no hint that a view is going to move. */
export const ownLayer = {};
