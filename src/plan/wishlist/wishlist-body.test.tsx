/*
 * Renders the whole list with local data and looks for the words a user would see. The first test
 * changes the chosen child while the list is open; the second adds a wish from the catalogue
 * results under a search. Only navigation and covers are replaced, and the second test also starts
 * a service and signs in to it.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { setCurrentChildId } from '@/api/current-child';
import { localDate } from '@/lib/day';
import { addWishlist } from '@/store/wishlist';
import { strings } from '@/strings';

import { idOf } from '../../../service/catalogue/books';
import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { WishlistBody } from './wishlist-body';

// There is no navigator here: the screen counts as focused, and focus effects never run.
jest.mock('expo-router', () => ({ useFocusEffect: () => {}, useIsFocused: () => true }));

// Covers pulse while they load, and here they would never stop.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

/**
 * The expected words come from the same strings as the screen, so rewording them doesn't break the
 * tests.
 */
const { wishlistPage, home, webSearch } = strings('zh');
const { fitFitSuffix, fitWaitSuffix } = wishlistPage;

// The ages 6–99 separate the two: Tom, born in 2015, is old enough, while Mia is born on the day
// of the test and has to wait.
test('what fits is told of the child who is chosen, also while the list is open', async () => {
  await insert(
    'children',
    { id: 'tom', name: 'Tom', birthday: '2015-01-31' },
    { id: 'mia', name: 'Mia', birthday: localDate() },
  );
  await insertBooks({ id: 'bear', insight: { listen_age: { min: 6, max: 99 } } });
  await addWishlist('bear', null, 'detail');
  await setCurrentChildId('tom');
  render(<WishlistBody />, { wrapper: OnPhone });
  await screen.findByText(new RegExp(fitFitSuffix));
  // The list isn't rendered again by the test, so it has to notice the change of child by itself.
  await act(() => setCurrentChildId('mia'));
  await screen.findByText(new RegExp(fitWaitSuffix));
});

// No wish exists at first, so the search finds none and the empty text shows above the catalogue's
// results. Adding one must remove that text but keep the results, which the badge of the book at
// home proves.
test('a search goes on in the catalogue, also after the first book that is added', async () => {
  const service = await serviceForTest();
  await signIn(service);
  await insertBooks({ id: idOf('moon-cat'), title: '月亮猫', shelved: true });
  const view = render(<WishlistBody query="猫" />, { wrapper: OnPhone });
  await screen.findByText(home.emptyFilter);
  // A book at home has a badge instead of the button that adds a wish.
  await screen.findByText(webSearch.haveBadge);
  // Several results can offer the button; the first one is enough to fill the list.
  fireEvent.press((await screen.findAllByText(webSearch.wish))[0]!);
  await screen.findByText(wishlistPage.addShelf);
  expect(screen.queryByText(home.emptyFilter)).toBeNull();
  screen.getByText(webSearch.haveBadge);
  // Unmounted before the service closes, so no open list is left that could still ask it for
  // something.
  view.unmount();
  await told();
  await service.close();
});
