/** Browsers select text under a finger that rests, and offer to save the picture. */
export const heldTouch = { userSelect: 'none', WebkitTouchCallout: 'none' } as object;

/** A browser would scroll, and tell of the motion no more. */
export const ownTouch = { ...heldTouch, touchAction: 'none' } as object;
