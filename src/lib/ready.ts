import { signal, useSignal } from './signal';

/** Turns true once and stays so: a page has been drawn. */
function readyFlag() {
  const ready = signal(false);
  return { mark: () => ready.set(true), use: () => useSignal(ready) };
}

/* The splash goes when what lies below it can be seen. */
export const { mark: markLoginReady, use: useLoginReady } = readyFlag();
export const { mark: markHomeReady, use: useHomeReady } = readyFlag();
export const { mark: markSplashShown, use: useSplashShown } = readyFlag();

/** Whatever has not answered by then, the app shows what it has, once it has anything. */
export const LONGEST_START_MS = 4000;
