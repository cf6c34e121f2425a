import { onLocalWorkWiped } from '@/lib/scope';
import { follow, signal } from '@/lib/signal';

import { onBooksRenamed } from './renamed-books';

/** What is known about single books while the app runs. It follows their ids, and leaves with the family. */
export function byBook<T>() {
  const all = signal<ReadonlyMap<string, T>>(new Map());
  const clear = () => all.set(new Map());
  onLocalWorkWiped(clear);
  onBooksRenamed((idNow) =>
    all.set(new Map([...all.get()].map(([bookId, value]) => [idNow(bookId), value]))),
  );
  return {
    all: all.get,
    set: all.set,
    clear,
    get: (bookId: string): T | null => all.get().get(bookId) ?? null,
    put: (bookId: string, value: T) => all.set(new Map(all.get()).set(bookId, value)),
    drop(bookId: string) {
      if (all.get().has(bookId)) all.set(new Map([...all.get()].filter(([id]) => id !== bookId)));
    },
    /** Calls the listener at once, and after every change. */
    follow: (listener: (values: ReadonlyMap<string, T>) => void) => follow(all, listener),
  };
}
