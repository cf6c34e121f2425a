/*
 * Runs a small stack in the test router, in which one page is only a sheet, and checks the path
 * after closing, pushing and going back.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { BottomSheet } from './bottom-sheet';
import { Text } from './text';
import { usePageSheet } from './use-page-sheet';

function Account() {
  const { frame, close } = usePageSheet();
  return (
    <BottomSheet {...frame}>
      <Text onPress={close}>a sheet</Text>
    </BottomSheet>
  );
}

test('what opens while a page’s sheet goes down stays, and the way back leads past the sheet', async () => {
  const page = () => null;
  const pages = { _layout: () => <Stack />, index: page, account: Account, 'book/[id]': page };
  const app = renderRouter(pages, { initialUrl: '/' });
  act(() => router.push('/account'));
  fireEvent.press(await screen.findByText('a sheet'));
  // The sheet was told to close but has had no time to go down yet.
  act(() => router.push('/book/5'));
  await act(() => jest.advanceTimersByTimeAsync(1200));
  expect(app.getPathname()).toBe('/book/5');
  // A single step back has to end at `/`, not at the sheet's page.
  act(() => router.back());
  await waitFor(() => expect(app.getPathname()).toBe('/'));
});
