import { resetLocalData } from '@/store/db';
import { addWishlist, listWishlist, type WishItem } from '@/store/wishlist';

import { insertBooks } from '../../../tests/support/rows';
import { removeWishesIfSure, removeWishIfSure } from './wish-actions';

jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';

test.each<[string, (wishes: WishItem[]) => unknown]>([
  ['one by one', (wishes) => Promise.all(wishes.map(removeWishIfSure))],
  ['at once', removeWishesIfSure],
])('wishes go %s, and only after a yes', async (_, remove) => {
  await resetLocalData();
  await insertBooks({ id: 'moon' }, { id: 'owl' }, { id: 'bear' });
  for (const id of ['moon', 'owl', 'bear']) await addWishlist(id, null, 'list');
  const wished = async () => (await listWishlist()).map(({ book_id }) => book_id).sort();
  const chosen = (await listWishlist()).filter(({ book_id }) => book_id !== 'bear');
  mockAnswer = 'no';
  await remove(chosen);
  expect(await wished()).toEqual(['bear', 'moon', 'owl']);
  mockAnswer = 'yes';
  await remove(chosen);
  expect(await wished()).toEqual(['bear']);
});
