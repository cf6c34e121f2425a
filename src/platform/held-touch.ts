/** For what is held or drawn on with a finger: phones leave such touches alone. */
export const heldTouch = {};

/** For a view that takes every motion of the finger for itself. */
export const ownTouch = {};
