import { type listenerSet } from '@/lib/signal';

/** Follows a value that has to be read first: the listener hears it once it is known, and then every change. */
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
