/*
 * Renders screens that ask before they act, and checks what follows from the answer. The dialog is
 * replaced by one that returns `mockAnswer`, so a test sets the answer before it presses the
 * button. The effect is then read from the requests in `service.heard`, or from the children
 * stored on the phone.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { DeactivateScreen } from '@/settings/account/deactivate-screen';
import { SessionsScreen } from '@/settings/account/sessions-screen';
import { DataSyncScreen } from '@/settings/sync/data-sync-screen';
import { listChildren, upsertChild } from '@/store/children';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { openPhone } from '../support/phone';
import { serviceForTest } from '../support/service';
import { signIn } from '../support/sign-in';

jest.mock('expo-router', () => ({
  useFocusEffect: () => {},
  useIsFocused: () => true,
  useSegments: () => [],
  useNavigation: () => ({ isFocused: () => true, addListener: () => () => {} }),
}));
// The variable is read when the dialog is asked, not when the mock is made, so it may be declared
// below and changed between two presses.
jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';
const t = strings('zh');

test.each([
  ['the account ends', DeactivateScreen, t.deactivatePage.cta, 'POST /me/deactivate'],
  [
    'other phones are signed out',
    SessionsScreen,
    t.sessionsPage.revokeOthers,
    'POST /auth/sessions/revoke-others',
  ],
])('%s after a yes alone', async (_, Page, button, request) => {
  const service = await serviceForTest();
  await signIn(service);
  const other = await openPhone(service);
  // The service sends only one code a minute to each number.
  service.service.now = () => Date.now() + 61_000;
  await other.signIn('13800000001');
  render(<Page />, { wrapper: OnPhone });
  mockAnswer = 'no';
  // The title of the page has the same text as its button.
  const press = async () => fireEvent.press((await screen.findAllByText(button)).at(-1)!);
  await press();
  // After a no there is nothing to wait for. The pause gives a request sent by mistake the time to
  // arrive.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(service.heard).not.toContain(request);
  mockAnswer = 'yes';
  await press();
  await waitFor(() => expect(service.heard).toContain(request));
  other.close();
  await service.close();
});

test('what could not be sent stays on the phone, although a reset is asked for', async () => {
  const service = await serviceForTest();
  await signIn(service);
  // Set after signing in, so that only later requests to `/sync` fail. The child added next
  // therefore can't leave the phone.
  service.between = async ({ path }, answer) => {
    if (path === '/sync') throw new Error('offline');
    return answer();
  };
  await upsertChild({ name: 'Mia', birthday: null });
  render(<DataSyncScreen />, { wrapper: OnPhone });
  mockAnswer = 'yes';
  const reset = await screen.findByText(t.settingsPage.resetRow);
  fireEvent.press(reset);
  // Disabled means that the reset runs, enabled again that it has ended. Without both steps, the
  // child could be found simply because nothing had happened yet.
  expect(reset).toBeDisabled();
  await waitFor(() => expect(reset).toBeEnabled());
  expect(await listChildren()).toMatchObject([{ name: 'Mia' }]);
  await service.close();
});
