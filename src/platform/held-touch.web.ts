/** Otherwise browsers select the text under a resting finger, or offer to save the picture. */
export const heldTouch = { userSelect: 'none', WebkitTouchCallout: 'none' } as object;

/**
 * After each tap, browsers also send the events of a mouse click. These would take the focus from
 * the text field that the tap has just opened.
 */
export const touchesOnly = {
  onTouchEnd: (event: TouchEvent) => event.cancelable && event.preventDefault(),
} as object;
