/** Browsers select text under a finger that rests, and offer to save the picture. */
export const heldTouch = { userSelect: 'none', WebkitTouchCallout: 'none' } as object;
