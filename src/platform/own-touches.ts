/** For a view that takes every touch itself. */
export const ownTouches = {};
