/** Empty, since on phones a text box of several lines grows with its text anyway. */
export const growing = {};
