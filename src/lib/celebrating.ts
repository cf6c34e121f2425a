import { signal, useSignal } from './signal';

/** Whether a celebration waits or is on the screen. Whatever would interrupt it has to wait. */
const celebrating = signal(false);

export const setCelebrating = celebrating.set;
export const useCelebrating = () => useSignal(celebrating);

/** Calls the listener at once, and with every change. */
export function subscribeCelebrating(listener: (celebrating: boolean) => void): () => void {
  listener(celebrating.get());
  return celebrating.subscribe(() => listener(celebrating.get()));
}
