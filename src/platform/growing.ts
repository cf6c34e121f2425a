/** Phones let a text box of several lines grow with its text. */
export const growing = {};
