/** Nothing: only in a browser does a page need a name. */
export const UnseenHeading = (_: { text: string }) => null;
