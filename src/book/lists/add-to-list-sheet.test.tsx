/*
 * Tests the sheet for adding books to lists by rendering it, pressing its rows and reading the
 * local database back. Each test starts from a reset database with a set of two volumes, a loose
 * book and one empty list. Writes finish after the press, so the checks wait for the stored rows
 * or for the changed label.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { createBookList } from '@/store/book-lists';
import { getDb, resetLocalData } from '@/store/db';
import { addBookToList, listBookListItems, listIdsContainingAll } from '@/store/list-items';
import { setCurrentUiLang, strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insertBooks } from '../../../tests/support/rows';
import { AddToListSheet } from './add-to-list-sheet';

const { bookLists: t } = strings('en');
const onChanged = jest.fn();

/**
 * Renders the open sheet. `close` renders the same instance again with `visible` off, so what it
 * remembers of its changes survives until then.
 */
function open(target: { bookId: string; bookIds?: string[] }) {
  onChanged.mockClear();
  const sheet = (visible: boolean) => (
    <AddToListSheet
      {...target}
      visible={visible}
      bookTitle="One"
      onClose={() => {}}
      onChanged={onChanged}
    />
  );
  const { rerender } = render(sheet(true), { wrapper: OnPhone });
  return { close: () => rerender(sheet(false)) };
}
/**
 * The empty `act` lets pending promises settle before the test goes on.
 */
const tap = async (label: string) => {
  fireEvent.press(await screen.findByLabelText(label));
  await act(async () => {});
};
const books = async (list: string) => (await listBookListItems(list, null)).map((i) => i.book_id);

/**
 * Set anew before each test, since the reset removes the old list.
 */
let bedtime = '';
beforeEach(async () => {
  setCurrentUiLang('en');
  await resetLocalData();
  await insertBooks(
    { id: 'box', kind: 'set', title: 'Box' },
    ...['one', 'two'].map((id) => ({ id, kind: 'volume', parent_id: 'box' })),
    { id: 'loose' },
  );
  bedtime = await createBookList('Bedtime');
});

test('a whole set takes the place of its volume and leaves again; the page hears of it once', async () => {
  await addBookToList(bedtime, 'two');
  const sheet = open({ bookId: 'one' });
  await tap(`${t.addVolume}, Bedtime`);
  await waitFor(async () => expect(await books(bedtime)).toEqual(['two', 'one']));
  await tap(`${t.addSet}, Bedtime`);
  await screen.findByLabelText(`${t.setInList}, Bedtime`);
  // Adding the set replaced both volumes with the one row of the set.
  expect(await books(bedtime)).toEqual(['box']);
  await tap(`${t.setInList}, Bedtime`);
  await waitFor(async () => expect(await books(bedtime)).toEqual([]));
  // Three changes have been made by now, yet the page hears of them after closing.
  expect(onChanged).not.toHaveBeenCalled();
  sheet.close();
  await waitFor(() => expect(onChanged).toHaveBeenCalledTimes(1));
});

test('several books join a list that holds some of them, and leave one that holds all', async () => {
  await addBookToList(bedtime, 'loose');
  const bookIds = ['loose', 'one'];
  // `bookIds` takes the place of `bookId`, so no row is needed for `family-set`.
  open({ bookId: 'family-set', bookIds });
  const row = () => screen.findByRole('button', { name: /^Bedtime/ });
  fireEvent.press(await row());
  // The list held just `loose`, so the first press adds the missing book instead of removing
  // anything.
  await waitFor(async () => expect((await listIdsContainingAll(bookIds)).size).toBe(1));
  await screen.findByRole('button', { name: /^Bedtime/, selected: true });
  fireEvent.press(await row());
  await waitFor(async () => expect(await books(bedtime)).toEqual([]));
});

test('lists that can’t be loaded say so, and come when asked for again', async () => {
  const db = await getDb();
  // Without its table, the query for the lists fails; renaming it back lets the retry succeed.
  await db.run('ALTER TABLE book_lists RENAME TO unreadable');
  open({ bookId: 'loose' });
  const again = await screen.findByText(strings('en').errors.crashRetry);
  await db.run('ALTER TABLE unreadable RENAME TO book_lists');
  fireEvent.press(again);
  await screen.findByRole('button', { name: /^Bedtime/ });
});
