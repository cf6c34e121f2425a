/** Browsers select text under a finger that rests, and offer to save the picture. */
export const heldTouch = { userSelect: 'none', WebkitTouchCallout: 'none' } as object;

/** After each tap a browser plays the mouse, and takes the focus from the field that has just come. */
export const touchesOnly = {
  onTouchEnd: (event: TouchEvent) => event.cancelable && event.preventDefault(),
} as object;
