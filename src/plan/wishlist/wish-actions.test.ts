/*
 * Runs the wish actions on the local database and checks what is left in the wishlist and on the
 * shelf. Only the dialog is replaced: it answers with whatever `mockAnswer` holds at that moment,
 * so one test can refuse first and agree afterwards.
 */
import { resetLocalData } from '@/store/db';
import { addWishlist, listWishlist, type WishItem } from '@/store/wishlist';

import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { removeWishesIfSure, removeWishIfSure, shelveWish } from './wish-actions';

// Jest moves this call above the imports and lets the factory use outer variables only if their
// names start with `mock`. The variable is read when the dialog is asked, by which time the line
// below has run.
jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';

// Both ways of removing must end alike, though the first asks once for each wish and the second
// once for all.
test.each<[string, (wishes: WishItem[]) => unknown]>([
  ['one by one', (wishes) => Promise.all(wishes.map(removeWishIfSure))],
  ['at once', removeWishesIfSure],
])('wishes go %s, and only after a yes', async (_, remove) => {
  await resetLocalData();
  await insertBooks({ id: 'moon' }, { id: 'owl' }, { id: 'bear' });
  for (const id of ['moon', 'owl', 'bear']) await addWishlist(id, null, 'list');
  // Reads the list anew on each call, and sorts it so that the order of the wishes doesn't matter.
  const wished = async () => (await listWishlist()).map(({ book_id }) => book_id).sort();
  const chosen = (await listWishlist()).filter(({ book_id }) => book_id !== 'bear');
  mockAnswer = 'no';
  await remove(chosen);
  expect(await wished()).toEqual(['bear', 'moon', 'owl']);
  mockAnswer = 'yes';
  await remove(chosen);
  expect(await wished()).toEqual(['bear']);
});

// 'one' has no copy yet, 'two' only a deleted one, and 'kept' stands in another set. The first two
// get a copy without a set, while 'kept' stays in its box and isn't added twice.
test('a wished set comes home with its volumes, but for those that stand in another one', async () => {
  await resetLocalData();
  const volume = { kind: 'volume', parent_id: 'set' };
  await insertBooks(
    { id: 'set', kind: 'set' },
    { id: 'one', ...volume },
    { id: 'two', ...volume },
    { id: 'kept', ...volume },
  );
  await insert('family_sets', { id: 'box' });
  await insert(
    'family_books',
    { id: '1', book_id: 'two', deleted: 1 },
    { id: '2', book_id: 'kept', set_id: 'box' },
  );
  await addWishlist('set', null, 'detail');
  // Passing true for `isChild` leaves out followSet, which shelveWish would start without waiting
  // for it.
  await shelveWish((await listWishlist())[0]!, true);
  const shelf = await rowsOf('family_books', 'deleted = 0');
  expect(shelf.map(({ book_id, set_id }) => `${book_id} ${set_id}`).sort()).toEqual([
    'kept box',
    'one null',
    'set null',
    'two null',
  ]);
});
