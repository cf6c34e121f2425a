/*
 * Checks what becomes of an edit when its row is changed or deleted while the editor is still
 * open. Rows go straight into the local store, a screen is rendered over them, and then a store
 * function is called directly, so the change reaches the screen from beside it, as another
 * person's would. What counts afterwards is what the screen shows and, for renames, what the table
 * holds. The mocked route and the inserted rows have to agree on the id `one`.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { type ReactElement } from 'react';
import { Text } from 'react-native';

import { getCapsuleState } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { WordScreen } from '@/log/words/word-screen';
import { ShelfSpotsLayer } from '@/places/spots/shelf-spots-layer';
import { BookListScreen } from '@/plan/lists/page/book-list-screen';
import { useSetEdit } from '@/sets/use-set-edit';
import { updateBookList } from '@/store/book-lists';
import { resetLocalData } from '@/store/db';
import { type FamilySetRow, getFamilySet, renameFamilySet } from '@/store/family-sets';
import { Gone } from '@/store/gone';
import { deleteLocation } from '@/store/locations';
import { useLocalLoad } from '@/store/use-local-load';
import { deleteFamilyVocab } from '@/store/vocabulary';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { opened } from '../support/router';
import { insert, rowsOf } from '../support/rows';

// Jest moves this call above the imports, so the factory has to fetch the router itself instead of
// using an imported name.
jest.mock('expo-router', () => ({
  router: jest.requireActual('../support/router').router,
  useFocusEffect: () => {},
  useIsFocused: () => true,
  useLocalSearchParams: () => ({ id: 'one' }),
}));

const t = strings('zh');

function SetName({ set }: { set: FamilySetRow }) {
  const edit = useSetEdit({ set, title: set.title, onEnd: () => {} });
  return (
    <>
      <Text>{set.title}</Text>
      <Text onPress={edit.rename}>{t.familySet.rename}</Text>
      {edit.element}
    </>
  );
}

/**
 * Shows nothing until the set is loaded. The test relies on the title being loaded anew after a
 * rename in the store.
 */
function OneSet() {
  const { data: set } = useLocalLoad(() => getFamilySet('one'), 'one');
  return set && <SetName set={set} />;
}

/**
 * Changes both fields, so the same change serves the rows for the name and for the description.
 */
const changeList = () => updateBookList('one', { title: 'Since', description: 'Since' });

beforeEach(async () => {
  await resetLocalData();
  await insert('book_lists', { id: 'one', title: 'Before', description: 'Before' });
  await insert('family_sets', { id: 'one', title: 'Before' });
});

test.each<[string, ReactElement, string[], () => Promise<void>, string]>([
  [
    'the name of a list',
    <BookListScreen key="name" />,
    [t.menuMore, t.bookLists.rename],
    changeList,
    'book_lists',
  ],
  [
    'the description of a list',
    <BookListScreen key="description" />,
    [t.menuMore, t.bookLists.editDesc],
    changeList,
    'book_lists',
  ],
  [
    'the name of a set',
    <OneSet key="set" />,
    [t.familySet.rename],
    () => renameFamilySet('one', 'Since'),
    'family_sets',
  ],
])('whoever leaves %s as it was leaves it as it is', async (_, page, taps, change, table) => {
  render(page, { wrapper: OnPhone });
  for (const label of taps) {
    // `getByText` throws while neither a label nor a text matches, which makes `waitFor` try
    // again.
    fireEvent.press(await waitFor(() => screen.queryByLabelText(label) ?? screen.getByText(label)));
  }
  await screen.findByDisplayValue('Before');
  await change();
  // Waits until the page has the new value, so that OK is pressed with the old text against a
  // changed row. The page may be hidden behind the open editor.
  await screen.findAllByText('Since', { includeHiddenElements: true });
  fireEvent.press(screen.getByRole('button', { name: t.common.ok }));
  await waitFor(() => expect(screen.queryByDisplayValue('Before')).toBeNull());
  const [row] = await rowsOf(table);
  // Looks at every column: an untouched “Before” that was saved over “Since” would show up here.
  expect(Object.values(row!)).not.toContain('Before');
});

test('a word that is deleted while it is being corrected keeps what was typed, and that is told', async () => {
  const failed = jest.fn();
  failureSlot.fill(failed);
  const known = { meaning_zh: '灯笼', senses: [{ pos: 'n', zh: '灯笼', en: '' }], ipa: '/' };
  await insert('family_vocab', { id: 'one', book_id: 'moon', word: 'lantren', ...known });
  render(<WordScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByLabelText(t.coread.menuEdit));
  fireEvent.changeText(screen.getByLabelText(t.coread.fieldWord), 'lantern');
  // The row goes after the typing and before the save, so the save finds nothing to correct.
  await act(() => deleteFamilyVocab('one'));
  await act(async () => getCapsuleState().action!.onPress());
  await waitFor(() => expect(failed).toHaveBeenCalledWith(expect.any(Gone)));
  expect(screen.getByDisplayValue('lantern')).toBeTruthy();
  act(() => getCapsuleState().action!.dismiss!.onPress());
  // A single “back” shows that the failed save didn't leave the screen. Only the dismissal did.
  expect(opened).toEqual(['back']);
});

test('whoever marks a spot in a bookcase that was just deleted sees that it is gone', async () => {
  const region = { x: 0, y: 0, w: 0.5, h: 0.5 };
  await insert(
    'book_locations',
    { id: 'room', name: 'Room' },
    { id: 'top', name: 'Top', role: 'spot', parent_id: 'room', region },
  );
  const layer = { initialSpotId: 'top', mode: 'manage', canEdit: true, onBack: () => {} } as const;
  render(<ShelfSpotsLayer visible shelfId="room" {...layer} />, { wrapper: OnPhone });
  // The bookcase has to be on screen before it is deleted, or the layer would never have known it.
  await screen.findByText('Room');
  await deleteLocation('room');
  fireEvent.press(screen.getByLabelText(t.shelfSpots.remove));
  await screen.findByText(t.shelfSpots.shelfGone);
});
