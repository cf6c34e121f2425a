/** Phones ask the app's texts themselves. */
export const setPageLanguage = (_lang: string): void => {};
