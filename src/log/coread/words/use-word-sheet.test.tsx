/*
 * Runs the hook in a small component against a test service and checks that skipped words leave
 * the offer. The words go through the real session and sheet; just the route's parameters are
 * mocked.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';

import { strings } from '@/strings';

import { idOf } from '../../../../service/catalogue/books';
import { OnPhone } from '../../../../tests/support/on-phone';
import { serviceForTest } from '../../../../tests/support/service';
import { signIn } from '../../../../tests/support/sign-in';
import { SessionProvider } from '../session';
import { useWordSheet } from './use-word-sheet';

/**
 * Jest moves `jest.mock` above the imports and lets its factory refer to outside variables only if
 * their names begin with `mock`.
 */
const mockId = idOf('moss');
jest.mock('expo-router', () => ({ useLocalSearchParams: () => ({ id: mockId }) }));

function Words() {
  const { offered, open, sheet } = useWordSheet();
  return (
    <>
      {offered.map((one) => (
        <Text key={one.word} onPress={() => open(one)}>{`offered ${one.word}`}</Text>
      ))}
      {sheet}
    </>
  );
}

test('no word that was skipped is offered again', async () => {
  const service = await serviceForTest();
  await signIn(service);
  render(
    <SessionProvider>
      <Words />
    </SessionProvider>,
    { wrapper: OnPhone },
  );
  // Reads the screen anew at each call, so it can be compared before and after skipping.
  const offered = () =>
    screen.queryAllByText(/^offered /).map(({ props }) => props.children as string);
  // More than two are needed, so that some remain after two are skipped.
  await waitFor(() => expect(offered().length).toBeGreaterThan(2));
  const [first, second, ...others] = offered();
  for (const word of [first!, second!]) {
    fireEvent.press(screen.getByText(word));
    fireEvent.press(await screen.findByText(strings('zh').coread.skipWord));
  }
  // Checked without waiting, because a skipped word is hidden locally and not by the service's
  // reply.
  expect(offered()).toEqual(others);
  await service.close();
});
