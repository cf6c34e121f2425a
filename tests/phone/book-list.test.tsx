/*
 * Opens a family list on a child's device and checks that starting a boxed set leads to its first
 * volume. The rows go straight into the phone's tables, and the imitated router notes the address
 * in `opened`.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { setCachedChildId } from '@/api/access';
import { BookListScreen } from '@/plan/lists/page/book-list-screen';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { opened } from '../support/router';
import { insert, insertBooks } from '../support/rows';

jest.mock('expo-router', () => ({
  router: jest.requireActual('../support/router').router,
  useFocusEffect: () => {},
  useIsFocused: () => true,
  // Has to be the id of the row in `book_lists` below.
  useLocalSearchParams: () => ({ id: 'list' }),
}));

// Covers pulse while they load, which would go on after the test.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

test('on its own device a child starts a box with its first volume', async () => {
  await insert('children', { id: 'mia', name: 'Mia' });
  await setCachedChildId('mia');
  const volume = { kind: 'volume', parent_id: 'box', shelved: true };
  // The second volume goes in before the first, so the order of insertion can't give the right
  // answer by chance; `volume_no` has to.
  await insertBooks(
    { id: 'box', kind: 'set', shelved: true },
    { ...volume, id: 'second', volume_no: 2 },
    { ...volume, id: 'first', volume_no: 1 },
  );
  await insert('book_lists', { id: 'list', kind: 'family', title: 'Boxes' });
  // The list names the box alone. Its volumes are tied to it through `parent_id`.
  await insert('book_list_items', { id: 'item', list_id: 'list', book_id: 'box' });
  render(<BookListScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByText(strings('zh').bookLists.childStart));
  await waitFor(() => expect(opened).toEqual(['/coread/first']));
});
