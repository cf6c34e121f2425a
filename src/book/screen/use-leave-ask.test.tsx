/*
 * Drives a small router whose book page renders `useLeaveAsk` through the navigation states that a
 * browser's back button leaves behind. The stack grows to index, scan and book, then loses the
 * scan route, and at last falls back to the state from the start. Only that last step may ask,
 * which shows that the hook remembers all the pages below the book and not just the nearest.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router, Stack, useNavigationContainerRef } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { subscribeLeaveAsk } from '@/shelf/asks/leave-ask';
import { setStackContainer } from '@/ui/stack';

import { type BookPage } from '../page/book-page';
import { useLeaveAsk } from './use-leave-ask';

type Container = ReturnType<typeof useNavigationContainerRef>;

test('going back in a browser asks about a scanned book, also once the camera’s page has left', async () => {
  const opened: Container[] = [];
  function Root() {
    const container = useNavigationContainerRef();
    setStackContainer(container);
    opened.push(container);
    return <Stack />;
  }
  const known = { canShelve: true, wished: false, logs: [], access: { isChild: true } };
  const owl = { id: '5', book: { id: '5' }, params: { askLeave: '1' }, ...known };
  const BookScreen = () => <Text onPress={useLeaveAsk(owl as unknown as BookPage)}>Owl</Text>;
  const page = () => null;
  const asked = jest.fn();
  subscribeLeaveAsk(asked);

  renderRouter({ _layout: Root, index: page, scan: page, 'book/[id]': BookScreen });
  const [container] = opened;
  const start = container!.getRootState();
  act(() => router.push('/scan'));
  act(() => router.push('/book/5'));
  await waitFor(() => {
    fireEvent.press(screen.getByText('Owl'));
    expect(asked).toHaveBeenCalled();
  });
  // Forgets the asks that the presses caused, so that the checks below see only those that
  // navigation causes.
  asked.mockClear();

  const { routes, ...root } = container!.getRootState();
  const stack = routes[0]!.state!;
  const rest = stack.routes.filter(({ name }) => name !== 'scan');
  const state = { ...stack, routes: rest, index: 1 };
  // The book's route keeps its key, so its page stays mounted while the scan route goes: index,
  // scan, book becomes index, book, with the book at index 1.
  const left = { ...root, routes: [{ ...routes[0]!, state }] } as typeof start;
  act(() => container!.resetRoot(left));
  expect(asked).not.toHaveBeenCalled();
  // This is how the router follows the browser's back button.
  act(() => container!.resetRoot(start));
  expect(asked).toHaveBeenCalledWith('5');
});
