/** Does nothing: only in a browser does a page have a title outside of the app. */
export const showPageTitle = (_app: string): void => {};
