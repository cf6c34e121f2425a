/** False only when the browser knows that it has no network. */
export const isOnline = async (): Promise<boolean> => navigator.onLine;
