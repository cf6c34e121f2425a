import { act, render, screen } from '@testing-library/react-native';

import { setCurrentChildId } from '@/api/current-child';
import { localDate } from '@/lib/day';
import { addWishlist } from '@/store/wishlist';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { insert, insertBooks } from '../../../tests/support/rows';
import { WishlistBody } from './wishlist-body';

jest.mock('expo-router', () => ({ useFocusEffect: () => {}, useIsFocused: () => true }));

const { fitFitSuffix, fitWaitSuffix } = strings('zh').wishlistPage;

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
  await act(() => setCurrentChildId('mia'));
  await screen.findByText(new RegExp(fitWaitSuffix));
});
