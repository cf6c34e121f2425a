/*
 * Signs in, lets the first sync fail with a 500, and then shows one page per row of the table. The
 * page has to name the failure and offer a retry. Once the service answers again, pressing that
 * retry has to make the offer vanish. The small components at the top supply the props that a list
 * needs when it has nothing to show.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { fetchMe } from '@/api/session';
import { EmptyAway, EmptyShelf } from '@/home/pane/empty-lists';
import { ReadScreen } from '@/log/tab/log-screen';
import { BookListsBody } from '@/plan/lists/tab/book-lists-body';
import { PlanScreen } from '@/plan/tab/plan-screen';
import { WishlistBody } from '@/plan/wishlist/wishlist-body';
import { PlacesCards } from '@/places/home/places-cards';
import { SettingsScreen } from '@/settings/settings-screen';
import { strings } from '@/strings';
import { sync, waitForSyncIdle } from '@/sync';
import { useAwaitingFirstSync } from '@/sync/first-sync';

import { SAMPLE_PHONE } from '../../service/sample/cast';
import { OnPhone } from '../support/on-phone';
import { serviceForTest, strangersAnswer } from '../support/service';
import { signIn } from '../support/sign-in';

jest.mock('expo-router', () => ({
  // Without a navigator no focus event would arrive, so the effect runs after mounting, and again
  // when the callback changes.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useIsFocused: () => true,
  useNavigation: () => ({ getState: () => {}, addListener: () => () => {} }),
  useLocalSearchParams: () => ({}),
  useRoute: () => ({}),
  router: {},
}));

const { errors } = strings('zh');

function Shelf() {
  // The hook reads the live sync state, so the list changes by itself once a sync gets through.
  const empty = { bare: true, searching: false, awaitingSync: useAwaitingFirstSync() };
  return <EmptyShelf {...empty} ageless={null} isManager />;
}
const Away = () => <EmptyAway bare searching={false} awaitingSync={useAwaitingFirstSync()} />;
const Lists = () => <BookListsBody query="" embedded onCount={() => {}} handle={null} />;

function Places() {
  const nothing = () => {};
  const taps = { onOpen: nothing, onMerge: nothing, onLender: nothing };
  const none = { bookcases: [], lenders: [], storedOpen: null, forLenders: false };
  return <PlacesCards {...none} {...taps} canEdit titleHeight={0} />;
}

test.each([
  ['the shelf', Shelf, '/sync'],
  ['what is away', Away, '/sync'],
  ['the wishes', WishlistBody, '/sync'],
  ['the lists', Lists, '/sync'],
  ['Picks', PlanScreen, '/sync'],
  ['Log', ReadScreen, '/sync'],
  ['Settings', SettingsScreen, '/sync'],
  ['where books stand', Places, '/sync'],
  ['the shelf of which nothing is known yet', Shelf, '/'],
])('after a first sync that failed, %s tells why and tries again', async (_, Page, broken) => {
  const service = await serviceForTest({ sample: true });
  await signIn(service, SAMPLE_PHONE);
  // The third column is a prefix. '/sync' breaks the sync alone, while '/' matches each path, so
  // the last row loses '/me' too. It is set after the sign-in, which needs a working service.
  service.between = async ({ path }, answer) =>
    path.startsWith(broken) ? strangersAnswer(500) : answer();
  // This request is refused in the '/' row, and that must not end the test. The sync below has no
  // such catch, so it has to resolve even when it fails.
  await fetchMe().catch(() => undefined);
  await sync();
  const view = render(<Page />, { wrapper: OnPhone });
  await screen.findByText(errors.requestFailed(500));
  // The service must work again before the press, or the retry would fail like the first sync.
  service.between = null;
  fireEvent.press(screen.getByText(errors.crashRetry));
  await waitForSyncIdle();
  await waitFor(() => expect(screen.queryByText(errors.crashRetry)).toBeNull());
  view.unmount();
  await service.close();
});
