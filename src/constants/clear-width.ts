/** The width of a column that may take all of the window. */
export const CLEAR_WIDTH = '100%';
