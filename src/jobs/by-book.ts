import { onLocalWorkWiped } from '@/lib/scope';
import { follow, signal } from '@/lib/signal';

import { onBooksRenamed } from './renamed-books';

/**
 * Remembers one value for each book while the app runs. A book that gets another id keeps its
 * value. All are forgotten when the family's data leaves the phone, unless the family has become
 * part of another one.
 */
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
