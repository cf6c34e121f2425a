/** For what is held with a finger: phones leave such touches alone. */
export const heldTouch = {};
