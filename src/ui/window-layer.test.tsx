/*
 * Renders a tab page whose sheet starts open, opens a book's route from outside the page, and
 * waits until the sheet's text has left the screen.
 */
import { act, screen, waitFor } from '@testing-library/react-native';
import { Stack, Tabs } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';

import { BottomSheet } from './bottom-sheet';
import { openRoute } from './open-route';
import { Text } from './text';

function Shelf() {
  const [open, setOpen] = useState(true);
  return (
    <BottomSheet visible={open} onClose={() => setOpen(false)}>
      <Text>a sheet</Text>
    </BottomSheet>
  );
}

test('what a notification opens does not come up under an open sheet', async () => {
  renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/index': Shelf,
      'book/[id]': () => null,
    },
    { initialUrl: '/' },
  );
  // Without this check, the last one would also pass if the sheet had never been drawn.
  expect(await screen.findByText('a sheet')).toBeVisible();
  act(() => openRoute('/book/5'));
  await waitFor(() => expect(screen.queryByText('a sheet')).toBeNull());
});
