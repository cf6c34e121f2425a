/*
 * Checks what the picker offers, first as groups and then as search results, against one set of
 * rows that mixes shelf books, wishes, a declined wish and unidentified books. Emptying the local
 * data first matters, because the expected lists are complete.
 */
import { listPickableBooks, listPickableGroups } from './book-picker';
import { resetLocalData } from './db';
import { insert, insertBooks } from '../../tests/support/rows';

beforeEach(() => resetLocalData());

test('each pickable book stands in one group; what is unknown or declined in none', async () => {
  await insertBooks(
    { id: 'set', kind: 'set', title: 'Bears' },
    { id: 'volume', kind: 'volume', parent_id: 'set', shelved: true, author: 'Ann O’Hara' },
    { id: 'related', shelved: true },
    { id: 'shelved', shelved: true },
    { id: 'wished' },
    { id: 'declined' },
    { id: 'pending', title: '待识别', shelved: true },
    {
      id: 'unsettled',
      kind: 'volume',
      parent_id: 'set',
      meta_source: 'volume_pending',
      shelved: true,
    },
  );
  await insert(
    'wishlist',
    { id: 'w1', book_id: 'wished', review_status: 'pending' },
    { id: 'w2', book_id: 'wished' },
    { id: 'w3', book_id: 'declined', review_status: 'declined' },
  );
  await insert(
    'reading_logs',
    ...['volume', 'shelved', 'wished', 'declined'].map((book_id) => ({
      id: book_id,
      book_id,
      read_at: '2024-05-01 20:00:00',
    })),
  );

  const groups = await listPickableGroups(['declined', 'related', 'unknown']);
  const ids = Object.entries(groups).map(([name, books]) => [
    name,
    Array.isArray(books) ? books.map((book) => book.id) : books,
  ]);
  // The books shelved and wished have reading logs too, but earlier groups claim them. The shelved
  // group takes no volumes, so volume is left for read.
  expect(ids).toEqual([
    ['wished', ['wished']],
    ['related', ['related']],
    ['shelved', ['shelved']],
    ['read', ['volume']],
    ['total', 4],
  ]);
  // The count is 2 because unsettled is also a volume of this set, though it can't be picked
  // itself.
  expect(groups.read[0]).toMatchObject({ set_title: 'Bears', set_count: 2, on_shelf: true });
  // A blank text is trimmed and matches everything; shelf books come before wishes.
  expect((await listPickableBooks(' ')).map((book) => book.id)).toEqual([
    'related',
    'shelved',
    'volume',
    'wished',
  ]);
  expect(await listPickableBooks("aNN O'H")).toMatchObject([{ id: 'volume' }]);
  await insertBooks({ id: 'gorilla', title: '晚安，大猩猩', isbn: '9787532757121', shelved: true });
  // Neither punctuation in a title nor hyphens in an ISBN may prevent a match.
  for (const typed of ['晚安大猩猩', '978-7-5327-5712-1']) {
    expect(await listPickableBooks(typed)).toMatchObject([{ id: 'gorilla' }]);
  }
});
