import { onLocalBookRemapped } from '@/sync';

import { type JobStore } from './job-store';

/**
 * Calls `follow` when books have got other ids, for example when the service gives its own id to a
 * book that was made on this phone. `idNow` turns a former id into the new one, and leaves any
 * other as it is.
 */
export const onBooksRenamed = (follow: (idNow: (bookId: string) => string) => unknown) =>
  onLocalBookRemapped((pairs) => {
    const ids = new Map(pairs.map(({ from, to }) => [from, to]));
    follow((bookId) => ids.get(bookId) ?? bookId);
  });

/** Puts new book ids into a store's jobs, which hold no other book id than `bookId`. */
export const keepBookIds = <T extends { bookId: string }>({ change }: JobStore<T>) =>
  onBooksRenamed((idNow) =>
    change((jobs) =>
      jobs.map((job) => {
        const bookId = idNow(job.bookId);
        return bookId === job.bookId ? job : { ...job, bookId };
      }),
    ),
  );
