const LEFT = 'env(safe-area-inset-left)';
const RIGHT = 'env(safe-area-inset-right)';

/** In a browser, a phone may lie on its side: then the column ends beside the notch. */
export const CLEAR_WIDTH = `calc(100% - 2 * max(${LEFT}, ${RIGHT}))`;
