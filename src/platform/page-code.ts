/** Phones have the code of all pages from the start. */
export const laterPages: (() => Promise<unknown>)[] = [];

export const retryPage = (_error: Error, retry: () => void): void => retry();
