/** False only when the browser knows that it has no network. */
export const isOnline = async (): Promise<boolean> => navigator.onLine;

/** Resolves the next time that the network comes back, or the service (see `tellBack`). */
export const backOnline = (): Promise<void> =>
  new Promise((resolve) => window.addEventListener('online', () => resolve(), { once: true }));

/**
 * Called when the service answers again after a failure. If the network was there all the time, the
 * browser doesn't report any return, and nobody would fetch what is missing, such as covers.
 */
export const tellBack = (): void => void window.dispatchEvent(new Event('online'));
