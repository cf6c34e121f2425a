import { act, renderHook, waitFor } from '@testing-library/react-native';

import { createBookList, getBookList, type ListSummary } from '@/store/book-lists';
import { type PickableBook } from '@/store/book-picker';
import { getDb, resetLocalData } from '@/store/db';
import { addBookToList, listBookListItems, type ListItem } from '@/store/list-items';
import { tellRenamedBooks } from '@/sync/former-ids';

import { insertBooks } from '../../../../tests/support/rows';
import { removeItemIfSure, removeItemsIfSure } from './list-actions';
import { usePicking } from './use-picking';

jest.mock('@/platform/dialog', () => ({ ask: async () => 'yes' }));

test.each<[string, (list: ListSummary, item: ListItem) => unknown]>([
  ['by itself', removeItemIfSure],
  ['with all that are ticked', (list, item) => removeItemsIfSure(list, [item])],
  [
    'among the books to choose from',
    (list, { book_id: id, title }) => {
      const { result } = renderHook(() => usePicking(list));
      act(() => result.current.toggle({ id, title } as PickableBook));
    },
  ],
])('a book that a sync has given another id is taken off its list %s', async (_, remove) => {
  await resetLocalData();
  await insertBooks({ id: 'made here' }, { id: 'moon' }, { id: 'owl' });
  const id = await createBookList('Bedtime');
  for (const book of ['made here', 'owl']) await addBookToList(id, book);
  const [moon] = await listBookListItems(id, null);
  await (await getDb()).run(`UPDATE book_list_items SET book_id = 'moon' WHERE book_id <> 'owl'`);
  tellRenamedBooks([{ from: 'made here', to: 'moon' }]);
  await remove((await getBookList(id))!, moon!);
  await waitFor(async () =>
    expect(await listBookListItems(id, null)).toMatchObject([{ book_id: 'owl' }]),
  );
});
