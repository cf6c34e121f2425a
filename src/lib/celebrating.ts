import { signal, useSignal } from './signal';

/** A celebration waits or is on screen: whatever would interrupt it holds back. */
const celebrating = signal(false);

export const setCelebrating = celebrating.set;
export const useCelebrating = () => useSignal(celebrating);

/** Calls the listener at once, and with every change. */
export function subscribeCelebrating(listener: (celebrating: boolean) => void): () => void {
  listener(celebrating.get());
  return celebrating.subscribe(() => listener(celebrating.get()));
}
