/** Style for things that the user holds with a finger. Only browsers need it. */
export const heldTouch = {};

/** Handlers for a view where a tap opens a text field. Only browsers need them. */
export const touchesOnly = {};
