/** What only browsers have to be told about a view. Phones need none of it, or know it already. */
export const heldTouch = {};
export const touchesOnly = {};
export const ownTouches = {};
export const keepFocus = {};
export const darkField = {};
export const growing = {};
export const contrastEdge = {};
export const ownLayer = {};
export const snapRow = {};
export const snapStop = {};

/** Cuts off what reaches beyond a view. */
export const clipped = { overflow: 'hidden' } as const;
