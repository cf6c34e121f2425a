import { useSyncExternalStore } from 'react';

/** One value that many places follow. */
export interface Signal<T> {
  get: () => T;
  set: (next: T) => void;
  /** Calls the listener at every change from now on. Returns a function that ends this. */
  subscribe: (listener: () => void) => () => void;
}

export function signal<T>(first: T): Signal<T> {
  let value = first;
  const listeners = listenerSet();
  return {
    get: () => value,
    set(next) {
      if (Object.is(next, value)) return;
      value = next;
      listeners.call();
    },
    subscribe: listeners.add,
  };
}

/** Like `subscribe`, but also calls the listener at once, with the present value. */
export function follow<T>({ get, subscribe }: Signal<T>, listener: (value: T) => void): () => void {
  const tell = () => listener(get());
  const leave = subscribe(tell);
  tell();
  return leave;
}

export const useSignal = <T>(of: Signal<T>): T =>
  useSyncExternalStore(of.subscribe, of.get, of.get);

/** Listeners that cannot stop each other: one that throws does not silence the next. */
export function listenerSet<A extends unknown[]>() {
  const listeners = new Set<(...args: A) => void>();
  return {
    add(listener: (...args: A) => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    call(...args: A) {
      for (const listener of [...listeners]) {
        try {
          listener(...args);
        } catch (error) {
          console.warn('[listener]', error);
        }
      }
    },
  };
}
