import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { dismissNotice, notify, setPageAction } from '@/capsule';

import { OnPhone } from '../../../tests/support/on-phone';
import { StatusCapsule } from './status-capsule';

jest.mock('expo-router', () => ({ usePathname: () => '/coread', useSegments: () => ['coread'] }));

test('just after a notice has come or gone, a tap still does what the button said before', async () => {
  const done: string[] = [];
  const openRoute = (route: string) => done.push(route);
  render(<StatusCapsule inboxOpen={false} openInbox={() => {}} openRoute={openRoute} />, {
    wrapper: OnPhone,
  });
  // By its label, which says what a tap does. The text on the button changes earlier.
  const button = (name: string) => screen.findByLabelText(name);
  let timeStamp = 0;
  const tap = (afterMs: number) =>
    fireEvent.press(screen.getByRole('button'), { timeStamp: (timeStamp += afterMs) });

  act(() => setPageAction({ key: 'page', label: 'Start', onPress: () => done.push('Start') }));
  await button('Start');
  act(() => notify('Reports are ready', { route: '/month-report', inbox: false }));
  tap(1000);
  await button('Reports are ready');
  act(dismissNotice);
  tap(1000);
  await button('Start');
  tap(1000);
  expect(done).toEqual(['Start', '/month-report', 'Start']);

  // The second of two quick taps doesn't repeat an action that has brought a notice.
  act(() => notify('Started', { inbox: false }));
  tap(100);
  expect(done).toHaveLength(3);
});
