/** Does nothing: only a browser has to be told which language its page is in. */
export const setPageLanguage = (_lang: string): void => {};
