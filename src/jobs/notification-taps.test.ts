/*
 * Drives notification taps through the routing and the cold-start hook with a mocked `openRoute`,
 * and checks which pages open and which notices show in front. The routing is installed once per
 * module, so its memory of the last opened tap lasts from one test to the next.
 */
import { renderHook } from '@testing-library/react-native';

import { tellLocalScopeWiped } from '@/lib/scope';
import { openRoute } from '@/ui/open-route';

import { later, showsInFront, tap } from '../../tests/support/notifications';
import { installNotificationRouting, useNotificationColdStart } from './notification-taps';
import { replaceScheduledNotices } from './scheduled-notices';

jest.mock('@/ui/open-route', () => ({ openRoute: jest.fn() }));
const opens = openRoute as jest.Mock;

beforeEach(() => {
  jest.useFakeTimers();
  opens.mockReset();
  installNotificationRouting();
});

/**
 * Matches the 300 ms that the hook waits before it lets taps open pages.
 */
const settle = () => jest.advanceTimersByTimeAsync(300);

test('the tap that starts the app opens its page once, when the app is ready', async () => {
  const app = renderHook(useNotificationColdStart, { initialProps: false });
  tap({ id: 'first', data: { route: '/book/1' } });
  await settle();
  expect(opens).not.toHaveBeenCalled();

  app.rerender(true);
  // The first attempt fails, so the tap isn't marked as opened, and the next time the app is ready
  // it is tried again. That is why '/book/1' appears twice below.
  opens.mockImplementationOnce(() => {
    throw new Error('no router yet');
  });
  await settle();
  app.rerender(false);
  app.rerender(true);
  await settle();
  // 'first' has been opened by now and is ignored, 'second' has no route, and 'third' opens
  // without a return to the inbox because it is a reminder.
  tap({ id: 'first', data: { route: '/book/1' } });
  tap({ id: 'second', data: {} });
  tap({ id: 'third', data: { route: '/(tabs)', kind: 'reminder' } });
  expect(opens.mock.calls).toEqual([
    ['/book/1', { returnToInbox: true }],
    ['/book/1', { returnToInbox: true }],
    ['/(tabs)', { returnToInbox: false }],
  ]);
  app.unmount();
});

test('nobody who is signed out, and no other family, is led to a book', async () => {
  const app = renderHook(useNotificationColdStart, { initialProps: true });
  await settle();
  app.rerender(false);
  tap({ id: 'theirs', data: { route: '/book/2' } });
  tellLocalScopeWiped();
  app.rerender(true);
  await settle();
  expect(opens).not.toHaveBeenCalled();
  app.unmount();
});

test('reminders of one kind are replaced, and stay quiet while the app is open', async () => {
  const at = new Date(2026, 2, 2, 20);
  const notice = (id: string) => ({ id, title: 'Read', route: '/(tabs)', at });
  await replaceScheduledNotices('other-', [notice('other-1')]);
  await replaceScheduledNotices('evening-', [notice('evening-1'), notice('evening-2')]);
  // Replaces both notices with the prefix 'evening-' and leaves 'other-1' alone.
  await replaceScheduledNotices('evening-', [notice('evening-3')]);
  expect(later).toMatchObject([{ id: 'other-1' }, { id: 'evening-3', channel: '每晚提醒', at }]);
  expect([showsInFront(later[1]!.data), showsInFront({ route: '/book/1' })]).toEqual([false, true]);
});
