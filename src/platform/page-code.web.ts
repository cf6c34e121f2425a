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

/** A browser gets the code of each page by itself, when it is opened or with one of these. */
export const laterPages = ctx.keys().map((page) => () => load(page));

/** A page whose code didn't arrive stays broken until the app starts anew. */
export function retryPage({ name }: Error, retry: () => void): void {
  if (name === 'AsyncRequireError' && navigator.onLine) window.location.reload();
  else retry();
}
