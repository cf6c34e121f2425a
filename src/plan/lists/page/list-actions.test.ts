/*
 * Checks that removing, unfollowing and deleting hit the right rows even when ids or follows have
 * changed since the caller read them. The tests call the store functions on local data, which each
 * test resets first, and the question dialog is the one thing mocked here. Some ways under test
 * run through hooks whose calls aren't awaited, so those results are polled with `waitFor`.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { createBookList, getBookList, type ListSummary } from '@/store/book-lists';
import { type PickableBook } from '@/store/book-picker';
import { getDb, resetLocalData } from '@/store/db';
import { DEFAULT_GOALS } from '@/store/goals';
import { followList, listFollowedListIds } from '@/store/list-follows';
import { addBookToList, listBookListItems, type ListItem } from '@/store/list-items';
import { tellRenamedBooks } from '@/sync/former-ids';

import { insert, insertBooks } from '../../../../tests/support/rows';
import { type PlanState } from '../../facts/use-plan';
import { useFollows } from '../../settings/lists/use-follows';
import { deleteListIfSure } from '../delete-list';
import { setFollowers } from './follow-actions';
import { removeItemIfSure, removeItemsIfSure } from './list-actions';
import { type ListPage } from './list-page';
import { usePicking } from './use-picking';

// Every question gets a yes, so the functions that ask first go on to their change.
jest.mock('@/platform/dialog', () => ({ ask: async () => 'yes' }));

const MIA = { id: 'mia', name: 'Mia' };

// Each entry is an ending for the test's name and one way to take a book off. All three get the
// same outdated item and must leave the same result.
test.each<[string, (list: ListSummary, item: ListItem) => unknown]>([
  ['by itself', removeItemIfSure],
  ['with all that are ticked', (list, item) => removeItemsIfSure(list, [item])],
  [
    'among the books to choose from',
    (list, { book_id: id, title }) => {
      // The book is already on the list, so a toggle has to take it off.
      const { result } = renderHook(() => usePicking(list));
      act(() => result.current.toggle({ id, title } as PickableBook));
    },
  ],
])('a book that a sync has given another id is taken off its list %s', async (_, remove) => {
  await resetLocalData();
  await insertBooks({ id: 'made here' }, { id: 'moon' }, { id: 'owl' });
  const id = await createBookList('Bedtime');
  for (const book of ['made here', 'owl']) await addBookToList(id, book);
  // Read before the id changes, so `moon` still carries the id 'made here'. The test relies on the
  // book that was added first coming first.
  const [moon] = await listBookListItems(id, null);
  // Plays the part of a sync: the row on the list moves to 'moon', and `tellRenamedBooks` makes
  // the pair of ids known. The removal gets 'made here' and must find the row under 'moon',
  // leaving 'owl' alone.
  await (await getDb()).run(`UPDATE book_list_items SET book_id = 'moon' WHERE book_id <> 'owl'`);
  tellRenamedBooks([{ from: 'made here', to: 'moon' }]);
  await remove((await getBookList(id))!, moon!);
  await waitFor(async () =>
    expect(await listBookListItems(id, null)).toMatchObject([{ book_id: 'owl' }]),
  );
});

test.each<[string, (list: ListSummary) => unknown]>([
  [
    'on the list’s own page',
    (list) => setFollowers({ list, items: [], kids: [MIA] } as unknown as ListPage, []),
  ],
  [
    'in the settings of the plan',
    (list) => {
      const data = { child: MIA, lists: [list], followed: [list.id], goals: DEFAULT_GOALS };
      const plan = { data, reload: () => {} } as unknown as PlanState;
      const { result } = renderHook(() => useFollows(plan, true));
      // Each step has its own `act`, so the next one works with the state that the step before has
      // rendered.
      act(() => result.current.begin());
      act(() => result.current.toggle(list.id));
      act(() => result.current.commit(() => {}));
    },
  ],
])('a child stops following a list %s', async (_, stop) => {
  await resetLocalData();
  await insert('children', MIA);
  // The second list is there to show that only the one follow ends.
  const [id, other] = [await createBookList('Bedtime'), await createBookList('Rain')];
  for (const list of [id, other]) await followList('mia', list);
  await stop((await getBookList(id))!);
  await waitFor(async () => expect(await listFollowedListIds('mia')).toEqual([other]));
});

test('what another parent lets a child follow stays when the open settings are saved', async () => {
  await resetLocalData();
  await insert('children', MIA);
  const bedtime = await createBookList('Bedtime');
  const theirs = await createBookList('Rain');
  const mine = await createBookList('Snow');
  await followList('mia', bedtime);
  // Builds the plan with changing follows, so that a later render can bring in what the other
  // parent did.
  const planOf = (followed: string[]) =>
    ({
      data: { child: MIA, lists: [{ id: mine }], followed, goals: DEFAULT_GOALS },
      reload: () => {},
    }) as unknown as PlanState;
  const { result, rerender } = renderHook((plan: PlanState) => useFollows(plan, true), {
    initialProps: planOf([bedtime]),
  });
  act(() => result.current.begin());
  act(() => result.current.toggle(bedtime));
  act(() => result.current.toggle(mine));
  // This happens after `begin`, so the open settings know only [bedtime]. The user has taken
  // bedtime off and added mine, and the result must be theirs and mine. Saving the whole set as it
  // was at the opening would lose theirs.
  await followList('mia', theirs);
  rerender(planOf([bedtime, theirs]));
  act(() => result.current.commit(() => {}));
  // Both sides are sorted because the order of the follows isn't what is tested.
  await waitFor(async () =>
    expect((await listFollowedListIds('mia')).sort()).toEqual([theirs, mine].sort()),
  );
});

test('a list goes after a yes', async () => {
  await resetLocalData();
  const id = await createBookList('Bedtime');
  // The list's page relies on this answer: it closes only on true.
  expect(await deleteListIfSure((await getBookList(id))!)).toBe(true);
  expect(await getBookList(id)).toBeNull();
});
