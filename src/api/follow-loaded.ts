import { type listenerSet } from '@/lib/signal';

/** Calls the listener with a value once it has been loaded, and on every change. */
export function followLoaded<T>(
  listeners: ReturnType<typeof listenerSet<[T]>>,
  load: () => Promise<T>,
  listener: (value: T) => void,
): () => void {
  const leave = listeners.add(listener);
  let follows = true;
  load()
    .then((value) => {
      if (follows) listener(value);
    })
    .catch((error) => console.warn('[listener]', error));
  return () => {
    follows = false;
    leave();
  };
}
