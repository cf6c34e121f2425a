/** A text box of several lines grows with its text, in browsers that know how. */
export const growing = { fieldSizing: 'content' } as object;
