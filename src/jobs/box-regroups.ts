import { jobStore, storedRecords } from './job-store';
import { keepBookIds } from './renamed-books';

const LIFE_MS = 7 * 24 * 60 * 60 * 1000;

/**
 * The service has read the back of the box that this book is sold in. The user still has to confirm
 * that set. The book then becomes one of its volumes.
 */
export interface BoxRegroup {
  bookId: string;
  title: string;
  coverUrl: string | null;
  at: number;
}

const isLive = ({ bookId, at }: Record<string, unknown>) =>
  typeof bookId === 'string' && typeof at === 'number' && at > Date.now() - LIFE_MS;

const store = jobStore<BoxRegroup>({
  key: 'box_regroup',
  read: (stored) => storedRecords(stored).filter(isLive) as unknown as BoxRegroup[],
  isLoss: () => false,
  most: 20,
});
keepBookIds(store);

const without = (books: readonly BoxRegroup[], bookId: string) =>
  books.filter((book) => book.bookId !== bookId);

export const addBoxRegroup = (book: Omit<BoxRegroup, 'at'>): Promise<void> =>
  store.change((books) => [{ ...book, at: Date.now() }, ...without(books, book.bookId)]);

export const removeBoxRegroup = (bookId: string): Promise<void> =>
  store.change((books) => without(books, bookId));

/** Calls the listener once the books are loaded, and after every change. */
export const subscribeBoxRegroups = store.subscribe;
