/*
 * Tests taking books off the shelf from the tap to the database row, with the real selection hook,
 * shelf list and local store. A small `Shelf` component turns the hook's functions into texts that
 * can be pressed. Each test opens the same shelf with `moon` picked, presses its way through, and
 * then waits until exactly the expected rows are marked as deleted, with the expected reason.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { tellLocalScopeWiped } from '@/lib/scope';
import { getDb, resetLocalData } from '@/store/db';
import { loadFoldSets } from '@/store/family-sets';
import { listShelfBooks } from '@/store/shelf-books';
import { strings } from '@/strings';
import { tellRenamedBooks } from '@/sync/former-ids';
import { usePickedBooks } from '@/sync/use-picked-books';

import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { type ShelfContent } from '../facts/fold';
import { useShelfList } from '../list/use-shelf-list';
import { useSelection } from './use-selection';

const t = strings('zh');

/**
 * Picked ids live in `usePickedBooks`, as the tests with renamed books need them to follow a new
 * id. `content` comes from outside, so a test decides when the shelf sees changed rows.
 */
function Shelf({ content }: { content: ShelfContent }) {
  const list = useShelfList({ ...content, readIds: new Set(), currentChild: null }, '', true);
  const [picked, setPicked] = usePickedBooks();
  const { toggleAll, takeOffPicked, optionSheet } = useSelection({
    picked,
    setPicked,
    list,
    content,
    canPick: true,
    blurSearch: () => {},
  });
  return (
    <>
      <Text onPress={() => list.setFilter('borrowed')}>borrowed</Text>
      <Text onPress={() => setPicked(new Set(['moon']))}>moon</Text>
      <Text onPress={toggleAll}>all</Text>
      <Text onPress={takeOffPicked}>take off</Text>
      {optionSheet}
    </>
  );
}

/**
 * Shows three books and a set with two volumes, and picks `moon`. `owl`, the set and its volume
 * `own` belong to the family; the others are borrowed from the library.
 */
async function openShelf() {
  tellLocalScopeWiped();
  await resetLocalData();
  await insert('book_locations', { id: 'library', kind: 'lender', name: 'Library' });
  await insertBooks(
    { id: 'moon' },
    { id: 'star' },
    { id: 'owl', shelved: true },
    { id: 'set', kind: 'set', shelved: true },
    { id: 'own', kind: 'volume', parent_id: 'set', shelved: true },
    { id: 'lent', kind: 'volume', parent_id: 'set' },
  );
  // A row that places the book at the lender is what makes it borrowed. `owl` and `own` get no
  // such row here.
  for (const book_id of ['moon', 'star', 'lent']) {
    await insert('family_books', { id: `shelf-${book_id}`, book_id, location_id: 'library' });
  }
  // The sets are read once, while `shelf` reads the books anew at each call. The function returned
  // below uses this to show what a sync has changed.
  const sets = { partialSets: [], familySets: [], foldSets: await loadFoldSets() };
  const shelf = async () => <Shelf content={{ shelfBooks: await listShelfBooks(), ...sets }} />;
  const { rerender } = render(await shelf(), { wrapper: OnPhone });
  press('moon');
  return async () => rerender(await shelf());
}

const press = (button: string) => fireEvent.press(screen.getByText(button));
/**
 * The books leave asynchronously, so the check is repeated until it holds. Matching against an
 * array also compares its length, so a further book that left by mistake fails the test, too.
 */
const leave = (books: string[], away_reason: string) =>
  waitFor(async () =>
    expect(await rowsOf('family_books', 'deleted = 1')).toMatchObject(
      books.map((book_id) => ({ book_id, away_reason })),
    ),
  );

test.each([
  ['returned', t.awayReasonReturned],
  ['given', t.awayReasonGiven],
  ['lost', t.awayReasonLost],
] as const)('picked books leave the shelf as %s after “%s”', async (reason, answer) => {
  await openShelf();
  press('take off');
  fireEvent.press(await screen.findByRole('button', { name: answer }));
  await leave(['moon'], reason);
});

test.each([
  ['before the question', true],
  ['while the question is open', false],
])('a picked book leaves the shelf though a sync gives it another id %s', async (_, isBefore) => {
  const reload = await openShelf();
  const db = await getDb();
  // Here the question already holds the id `moon` when the rename comes, so its answer is given
  // for an id that no longer exists. In the other case the picked ids must have changed before the
  // question is asked.
  if (!isBefore) press('take off');
  await db.run(`UPDATE books SET id = 'moon now' WHERE id = 'moon'`);
  await db.run(`UPDATE family_books SET book_id = 'moon now' WHERE book_id = 'moon'`);
  // Both tables carry the new id before the announcement, as they would after a sync. `act` is
  // needed because the announcement changes React state outside an event.
  act(() => tellRenamedBooks([{ from: 'moon', to: 'moon now' }]));
  await reload();
  if (isBefore) press('take off');
  fireEvent.press(await screen.findByRole('button', { name: t.awayReasonGiven }));
  await leave(['moon now'], 'given');
});

test('all that is borrowed goes back without a question, and nothing else', async () => {
  await openShelf();
  press('borrowed');
  press('all');
  press('take off');
  // `moon` was picked already, and "all" adds the rest instead of clearing it, as not everything
  // in the list was picked yet. `own` stays although it is in the same set as `lent`.
  await leave(['moon', 'star', 'lent'], 'returned');
});
