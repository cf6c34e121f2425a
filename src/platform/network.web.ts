/** False only when the browser knows that it has no network. */
export const isOnline = async (): Promise<boolean> => navigator.onLine;

/** Ends when the network, or the service, comes back the next time. */
export const backOnline = (): Promise<void> =>
  new Promise((resolve) => window.addEventListener('online', () => resolve(), { once: true }));

/** The service was away while there was a network: what didn't come then, such as covers, comes now. */
export const tellBack = (): void => void window.dispatchEvent(new Event('online'));
