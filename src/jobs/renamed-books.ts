import { onLocalBookRemapped } from '@/sync';

/** Books made on this phone have got their ids from the service: `idNow` gives an id as it is now. */
export const onBooksRenamed = (follow: (idNow: (bookId: string) => string) => unknown) =>
  onLocalBookRemapped((pairs) => {
    const ids = new Map(pairs.map(({ from, to }) => [from, to]));
    follow((bookId) => ids.get(bookId) ?? bookId);
  });
