/*
 * Searches for a set of which one volume stands on the shelf, and checks that the result tells of
 * that volume and still offers the wish.
 */
import { render, screen } from '@testing-library/react-native';

import { BookSearchScreen } from '@/shelf/search/book-search-screen';
import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { OnPhone } from '../support/on-phone';
import { insertBooks } from '../support/rows';
import { serviceForTest } from '../support/service';
import { signIn } from '../support/sign-in';

jest.mock('expo-router', () => ({
  useLocalSearchParams: () => ({ q: 'weather library' }),
  useIsFocused: () => true,
}));
// Covers pulse while they load, which would go on after the test.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

const { webSearch: t } = strings('zh');

test('a set that is at home in part is found there, and can still be wished for', async () => {
  const service = await serviceForTest();
  await signIn(service);
  // The ids come from the service's catalogue, so that what is found there can be matched with
  // these rows. Only the volume is marked as shelved, hence the 1 in the text awaited below.
  await insertBooks(
    { id: idOf('weather'), kind: 'set', title: 'The Tiny Weather Library' },
    { id: idOf('weather-sun'), kind: 'volume', parent_id: idOf('weather'), shelved: true },
  );
  const view = render(<BookSearchScreen />, { wrapper: OnPhone });
  await screen.findByText(t.myShelf(1));
  await screen.findByText(t.wish);
  // The screen goes first, so that it doesn't outlive the service it talks to.
  view.unmount();
  await service.close();
});
