import { ctx } from 'expo-router/_ctx';

import { backOnline } from './network';

async function load(page: string): Promise<void> {
  try {
    await ctx(page);
  } catch (error) {
    if (navigator.onLine) return console.warn('[pages]', error);
    await backOnline();
    await load(page);
  }
}

/**
 * Functions that load the code of one page each. In a browser this code arrives only when the page
 * opens, unless one of these has fetched it before.
 */
export const laterPages = ctx.keys().map((page) => () => load(page));

/**
 * If the code of a page didn't arrive, the page stays broken until the browser loads the app again.
 */
export function retryPage({ name }: Error, retry: () => void): void {
  if (name === 'AsyncRequireError' && navigator.onLine) window.location.reload();
  else retry();
}
