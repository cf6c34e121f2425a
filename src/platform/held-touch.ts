/** For what is held with a finger: phones leave such touches alone. */
export const heldTouch = {};

/** For a view whose touches bring up a field: handlers to spread. */
export const touchesOnly = {};
