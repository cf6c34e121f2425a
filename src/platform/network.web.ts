/** False only when the browser knows that it has no network. */
export const isOnline = async (): Promise<boolean> => navigator.onLine;

/** Ends when the network comes back the next time. */
export const backOnline = (): Promise<void> =>
  new Promise((resolve) => window.addEventListener('online', () => resolve(), { once: true }));
