/*
 * Saves a tidied list twice with the ids and items loaded before a book was renamed, then reads
 * back what was stored. The `dirty` flags show which rows a save has written.
 */
import { createBookList } from '@/store/book-lists';
import { getDb, resetLocalData } from '@/store/db';
import { addBookToList, listBookListItems } from '@/store/list-items';
import { tellRenamedBooks } from '@/sync/former-ids';

import { insertBooks, rowsOf } from '../../../../tests/support/rows';
import { saveTidied } from './save-tidied';

beforeEach(() => resetLocalData());

test('order and notes reach a book that was renamed, and nothing else is written', async () => {
  await insertBooks({ id: 'a' }, { id: 'b' }, { id: 'here' }, { id: 'everywhere' });
  const listId = await createBookList('Bedtime');
  for (const id of ['a', 'b', 'here']) await addBookToList(listId, id);
  const items = await listBookListItems(listId, null);
  const db = await getDb();
  // Clears what adding the books may have set, so that a 1 further down comes from `saveTidied`.
  await db.run(`UPDATE book_list_items SET dirty = 0`);
  await db.run(`UPDATE book_list_items SET book_id = 'everywhere' WHERE book_id = 'here'`);
  tellRenamedBooks([{ from: 'here', to: 'everywhere' }]);

  const notes = new Map([
    ['a', '  '],
    ['here', ' For rainy days '],
  ]);
  // `a` keeps its place and its blank note trims to nothing, so its row stays at 0. `here` and `b`
  // change places, which gives them 2000 and 3000.
  await saveTidied(listId, { order: ['a', 'here', 'b'], items, notes });
  expect(await rowsOf('book_list_items', '1 = 1')).toMatchObject([
    { book_id: 'a', position: 1000, note: null, dirty: 0 },
    { book_id: 'b', position: 3000, note: null, dirty: 1 },
    { book_id: 'everywhere', position: 2000, note: 'For rainy days', dirty: 1 },
  ]);

  // This page was opened before the books were moved. Saving only a note keeps their new order.
  await saveTidied(listId, { order: ['a', 'b', 'here'], items, notes: new Map([['a', 'First']]) });
  expect((await listBookListItems(listId, null)).map((item) => item.book_id)).toEqual([
    'a',
    'everywhere',
    'b',
  ]);
});
