/** Empty: a browser's page can't read files by their addresses. */
export const appFolder = '';
