/*
 * Makes an image fail and checks by identity that its element stays until the network returns and
 * is then replaced by a newly mounted one.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { setOnline } from '../../tests/support/network';
import { Image } from './image';

test('a picture that failed to load is asked for again once the network is back', async () => {
  render(<Image testID="badge" source={{ uri: 'https://example.org/badge.webp' }} />);
  const failed = screen.getByTestId('badge');
  fireEvent(failed, 'error', { nativeEvent: { error: 'offline' } });
  expect(screen.getByTestId('badge')).toBe(failed);
  // Awaited, so that the promise behind the retry and the new render are done before the check.
  await act(async () => setOnline(true));
  expect(screen.getByTestId('badge')).not.toBe(failed);
});
