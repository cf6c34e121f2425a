import { signal, useSignal } from './signal';

/** Says whether something has been drawn; once true, it stays so. */
function readyFlag() {
  const ready = signal(false);
  return { mark: () => ready.set(true), use: () => useSignal(ready) };
}

/* The splash stays until the first page below it can be seen. */
export const { mark: markLoginReady, use: useLoginReady } = readyFlag();
export const { mark: markHomeReady, use: useHomeReady } = readyFlag();
export const { mark: markSplashShown, use: useSplashShown } = readyFlag();

/**
 * The longest time that the start waits for its pages, pictures and fonts. After that, the app
 * shows what it has, as soon as it has anything at all.
 */
export const LONGEST_START_MS = 4000;
