import { onLocalBookRemapped } from '@/sync';

import { type JobStore } from './job-store';

/** Books made on this phone have got their ids from the service: `idNow` gives an id as it is now. */
export const onBooksRenamed = (follow: (idNow: (bookId: string) => string) => unknown) =>
  onLocalBookRemapped((pairs) => {
    const ids = new Map(pairs.map(({ from, to }) => [from, to]));
    follow((bookId) => ids.get(bookId) ?? bookId);
  });

/** The same for jobs that only name their book. */
export const keepBookIds = <T extends { bookId: string }>({ change }: JobStore<T>) =>
  onBooksRenamed((idNow) =>
    change((jobs) =>
      jobs.map((job) => {
        const bookId = idNow(job.bookId);
        return bookId === job.bookId ? job : { ...job, bookId };
      }),
    ),
  );
