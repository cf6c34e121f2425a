/** A page reaches no files by their addresses. */
export const appFolder = '';
