/*
 * Checks how answers from the catalogue are merged into stored books: which row gets an ISBN,
 * which fields survive an answer that lacks them, and when an answer is too old to count. Rows are
 * put in directly, the save functions run on them, and the result is read back from the database.
 * Local data is reset before each test, since whole tables are compared.
 */
import { getBook } from './books';
import {
  type CatalogueBook,
  saveSharedBook,
  saveSharedBookIfNewer,
  saveSharedBooks,
} from './catalogue';
import { resetLocalData } from './db';
import { insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

const book = (id: string, more: Partial<CatalogueBook> = {}) => ({ id, title: id, ...more });

const isbns = async () =>
  Object.fromEntries((await rowsOf('books')).map((row) => [row.id, row.isbn]));

// Each case gives its name, the stored rows, the books sent, the ids returned and the final ISBN
// of each row. In the swap, both rows must give up their ISBNs before either is written, or they
// would clash.
test.each<[string, Parameters<typeof insertBooks>, CatalogueBook[], string[], object]>([
  [
    'an identified book yields it',
    [{ id: 'old', isbn: '1' }],
    [book('new', { isbn: '1' })],
    ['new'],
    { old: null, new: '1' },
  ],
  [
    'a waiting book keeps it and its id',
    [{ id: 'mine', isbn: '1', pending: 1 }],
    [book('new', { isbn: '1' })],
    ['mine'],
    { mine: '1' },
  ],
  [
    'a waiting book keeps it from a known one',
    [
      { id: 'mine', isbn: '1', pending: 1 },
      { id: 'known', isbn: '2' },
    ],
    [book('known', { isbn: '1' })],
    ['known'],
    { mine: '1', known: '2' },
  ],
  [
    'two books change theirs',
    [
      { id: 'a', isbn: '1' },
      { id: 'b', isbn: '2' },
    ],
    [book('a', { isbn: '2' }), book('b', { isbn: '1' })],
    ['a', 'b'],
    { a: '2', b: '1' },
  ],
  [
    'an answer that a sync has overtaken moves none',
    [
      { id: 'old', isbn: '1' },
      { id: 'known', isbn: '2', rev: 4 },
    ],
    [book('known', { isbn: '1', rev: 3 })],
    ['known'],
    { old: '1', known: '2' },
  ],
  [
    'the later of two new ones has it',
    [],
    [book('a', { isbn: '1' }), book('b', { isbn: '1' }), book('a', {})],
    ['a', 'b', 'a'],
    { a: null, b: '1' },
  ],
])('one book owns an ISBN: %s', async (_, stored, sent, ids, owners) => {
  await insertBooks(...stored);
  // One id comes back per book sent, in order, so a repeated book repeats its id.
  expect(await saveSharedBooks(sent)).toEqual(ids);
  expect(await isbns()).toEqual(owners);
});

test('what the service does not know stays, what it clears goes', async () => {
  const full = { ...book('a'), author: 'Ann', cover_url: '/a.jpg', pages: 32, series: 'Bears' };
  const insight = { summary: 'A bear.', min_age: 3, max_age: 6 };
  await saveSharedBook({ ...full, insight, isbn_shared: true, audience: 'kids', rev: 3 });
  expect(await getBook('a')).toMatchObject({
    ...full,
    insight: { summary: 'A bear.' },
    isbn_shared: true,
  });

  // Null clears the series but not the pages, which fall back to the stored 32. A missing author
  // is cleared as well. Without a rev the answer isn't outdated, yet it stores 0.
  await saveSharedBook({ id: 'a', pages: null, series: null });
  expect(await getBook('a')).toMatchObject({
    title: 'a',
    author: null,
    cover_url: '/a.jpg',
    pages: 32,
    series: null,
    audience: 'kids',
    insight: null,
    isbn_shared: true,
    rev: 0,
    ai_status: 'none',
  });
  // A new book has no stored title to fall back on.
  await expect(saveSharedBook({ id: 'untitled' })).rejects.toThrow('title');
});

test('only a newer answer replaces a book, and never one that waits here', async () => {
  await insertBooks({ id: 'a', rev: 4 }, { id: 'mine', pending: 1 });
  // A missing rev counts as 0, so it loses to the stored 4 but is enough for a book without a row.
  const isStored = (id: string, rev?: number) => saveSharedBookIfNewer(book(id, { rev }));
  expect(await isStored('a', 4)).toBe(false);
  expect(await isStored('a')).toBe(false);
  expect(await isStored('a', 5)).toBe(true);
  expect(await isStored('mine', 9)).toBe(false);
  expect(await isStored('new')).toBe(true);
});
