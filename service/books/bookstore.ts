import { idOf } from '../catalogue/books';

/** The number under which a bookstore sells each book. `via` is set if it sells another edition. */
const PRODUCTS = new Map(
  Object.entries({
    'bridge-girl': { dd: '29401873' },
    'ant-seeds': { dd: '29388106' },
    'folded-sea': { dd: '29415520', via: 'zh' },
  }).map(([key, links]) => [idOf(key), links]),
);

export const buyLinksOf = (bookId: string) => PRODUCTS.get(bookId) ?? null;
