/*
 * Tests the ways into the app: signing in by code or password, asking for a new password, linking
 * a child's device and following an invitation. The pages run against a test service whose answers
 * can be held back or replaced, and the mocked router collects the routes that were opened. Notes
 * that a browser tab would keep go into a map shared by the tests, so they outlive a page that is
 * unmounted.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';

import * as access from '@/api/access';
import { setServerUrl } from '@/api/server';
import { setToken } from '@/api/token';
import { KidEntryScreen } from '@/family/kid/kid-entry-screen';
import { whenDrawn } from '@/lib/when-drawn';
import { LoginScreen } from '@/shell/sign-in/login-screen';
import { keepInvite, useStartLink } from '@/shell/use-start-link';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { opened } from '../support/router';
import { answerOf, serviceForTest } from '../support/service';

jest.mock('expo-router', () => ({
  router: jest.requireActual('../support/router').router,
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useIsFocused: () => true,
  useNavigation: () => ({ setParams: () => {} }),
}));
// Browsers keep notes in the tab. Phones have no tabs.
jest.mock('@/platform/tab-notes', () => jest.requireActual('@/platform/tab-notes.web'));
const notes = new Map<string, string>();
Object.assign(globalThis, {
  sessionStorage: {
    // A browser's storage gives null for a missing name, whereas a map gives undefined.
    getItem: (name: string) => notes.get(name) ?? null,
    setItem: (name: string, text: string) => notes.set(name, text),
    removeItem: (name: string) => notes.delete(name),
  },
});
const { loginPage: t, kidEntry, gotIt } = strings('zh');

test('while a parent’s sign-in is under way, the phone can’t become a child’s', async () => {
  const service = await serviceForTest();
  await setServerUrl(service.api);
  render(<LoginScreen />, { wrapper: OnPhone });
  const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
  fireEvent.changeText(await screen.findByLabelText(t.fieldPhone), '13800000001');
  fireEvent.changeText(screen.getByLabelText(t.fieldCode), '000000');

  let arrives = () => {};
  // The sign-in request is stopped before it reaches the service, which leaves the page busy until
  // arrives is called.
  service.between = async ({ path }, answer) => {
    if (path === '/auth/sms/login') await new Promise<void>((go) => (arrives = go));
    return answer();
  };
  press(t.submitSms);
  await screen.findByRole('button', { name: t.busyLogin });
  press(t.linkChildDevice);
  // Looked up while the request is held but checked after its release, so a failure here doesn't
  // leave the request hanging.
  const early = screen.queryByText(t.pairBody);
  arrives();
  expect(early).toBeNull();
  // The code was wrong. The message about that covers the page until it is closed.
  fireEvent.press(await screen.findByRole('button', { name: gotIt }));
  fireEvent.press(await screen.findByRole('button', { name: t.linkChildDevice }));
  await screen.findByText(t.pairBody);
  await service.close();
});

// Each row gives the codes typed one after another, the child this device belongs to, and the
// routes expected. For example, 'mmyjt2ak' typed on a device without a child opens
// '/family?code=MMYJT2AK', in capitals, while an empty second entry withdraws the first.
test.each([
  ['opens for who signs in with an account', ['mmyjt2ak'], null, ['/family?code=MMYJT2AK']],
  ['is forgotten with its field emptied', ['mmyjt2ak', ''], null, []],
  ['doesn’t open on a child’s device', ['mmyjt2ak'], 'mia', []],
])('a typed invitation %s', async (_, codes, childId, routes) => {
  // The list is shared by the tests, so routes from earlier ones must go first.
  opened.length = 0;
  await access.setCachedChildId(childId);
  render(<LoginScreen />, { wrapper: OnPhone });
  // The page takes no taps before it is visible.
  const field = await waitFor(() => {
    // waitFor runs this again until the field exists, so a tap that came too early is simply
    // repeated.
    const asks = screen.queryByText(new RegExp(t.inviteAsk));
    if (asks) fireEvent.press(asks);
    return screen.getByLabelText(t.fieldInvite);
  });
  for (const code of codes) fireEvent.changeText(field, code);
  // Going over to the password form must not lose the invitation typed before.
  fireEvent.press(screen.getByRole('button', { name: t.linkUsePassword }));
  renderHook(() => useStartLink(true));
  // By then, the app has found out as well whose device this is, and has opened what is due.
  await access.getMyAccess();
  // whenDrawn is handed over as the promise's own callback, so it receives resolve and calls it
  // after drawing.
  await act(() => new Promise<void>(whenDrawn));
  expect(opened).toEqual(routes);
});

test('an invitation opens even if the database doesn’t tell whose device this is', async () => {
  opened.length = 0;
  const locked = new Error('database is locked');
  // Fails just one call. Later ones reach the real function again.
  jest.spyOn(access, 'getCachedChildId').mockRejectedValueOnce(locked);
  keepInvite('mmyjt2ak');
  renderHook(() => useStartLink(true));
  await waitFor(() => expect(opened).toEqual(['/family?code=MMYJT2AK']));
});

test.each([
  ['the sign-in page', LoginScreen, [t.linkUsePassword, t.linkChildDevice], t.fieldCode],
  ['a child’s first page', KidEntryScreen, [], kidEntry.codeLabel],
])('%s asks the service at the address that was just typed', async (_, Page, taps, codeLabel) => {
  const service = await serviceForTest();
  // No address is set beforehand, so the request can reach this service only through what is typed
  // into the field.
  await setServerUrl('');
  render(<Page />, { wrapper: OnPhone });
  fireEvent.changeText(await screen.findByLabelText(t.fieldServer), service.api);
  for (const name of taps) fireEvent.press(await screen.findByRole('button', { name }));
  // No button is pressed after this. The sixth digit alone has to send the code.
  fireEvent.changeText(await screen.findByLabelText(codeLabel), '123456');
  await waitFor(() => expect(service.heard).toContain('POST /auth/child-pair'));
  await service.close();
});

// The first round replaces an old code with an empty field. In the second, '222222' is typed while
// the request is under way and must survive, since it may already be the new code.
test('once a second code is sent, its field has room for it', async () => {
  const service = await serviceForTest();
  await setServerUrl(service.api);
  render(<LoginScreen />, { wrapper: OnPhone });
  const phone = await screen.findByLabelText(t.fieldPhone);
  const code = screen.getByLabelText(t.fieldCode);
  let typedMeanwhile = '';
  // Answers each request itself without asking the service. In the first round nothing has been
  // typed meanwhile, so the empty string skips the typing.
  service.between = async () => {
    if (typedMeanwhile) act(() => fireEvent.changeText(code, typedMeanwhile));
    return answerOf(200, { resend_after: 60 });
  };
  const send = async (to: string) => {
    fireEvent.changeText(phone, to);
    // After the first round the button counts down from 60. A different number has to bring back
    // the button that sends.
    fireEvent.press(await screen.findByRole('button', { name: t.sendCode }));
    await screen.findByRole('button', { name: t.resendIn(60) });
  };
  fireEvent.changeText(code, '111111');
  await send('13800000001');
  expect(code).toHaveDisplayValue('');
  typedMeanwhile = '222222';
  await send('13800000002');
  expect(code).toHaveDisplayValue('222222');
  await service.close();
});

test('where a code was sent outlasts a look into the mail, but neither another way in nor the sign-in', async () => {
  const service = await serviceForTest();
  await setServerUrl(service.api);
  const { unmount } = render(<LoginScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByRole('button', { name: t.linkUsePassword }));
  fireEvent.press(screen.getByRole('button', { name: t.linkForgot }));
  fireEvent.changeText(screen.getByLabelText(t.fieldResetAccount), 'mum@example.com');
  fireEvent.press(screen.getByRole('button', { name: t.sendCode }));
  await screen.findByRole('button', { name: t.resendIn(60) });
  // Unmounting and rendering again imitates a page that was thrown away during the look into the
  // mail. Only what was noted outside the page can refill the field.
  unmount();

  render(<LoginScreen />, { wrapper: OnPhone });
  expect(screen.getByLabelText(t.fieldResetAccount)).toHaveDisplayValue('mum@example.com');
  // Copied before going back, because that clears the notes. One pair is then put back by hand, so
  // that the new token is the only thing left that can clear it.
  const noted = [...notes];
  fireEvent.press(await screen.findByRole('button', { name: t.linkBackToLogin }));
  expect([...notes]).toEqual([]);
  notes.set(...noted[0]!);
  await act(() => setToken('a token'));
  expect([...notes]).toEqual([]);
  // Takes the token away again, so that later tests begin signed out.
  await setToken(null);
  await service.close();
});

test('a new password begins empty, whatever was typed for the forgotten one', async () => {
  await setServerUrl('');
  render(<LoginScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByRole('button', { name: t.linkUsePassword }));
  // The two fields may share a place on the page, so text from the first could turn up in the
  // second.
  fireEvent.changeText(screen.getByLabelText(t.fieldPassword), 'Kpt7041');
  fireEvent.press(screen.getByRole('button', { name: t.linkForgot }));
  expect(screen.getByLabelText(t.fieldNewPassword)).toHaveDisplayValue('');
});

test('Android’s back button leads from a forgotten password to the sign-in', async () => {
  await setServerUrl('');
  render(<LoginScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByRole('button', { name: t.linkUsePassword }));
  fireEvent.press(screen.getByRole('button', { name: t.linkForgot }));
  // React Native's back handler listens for this event on Android. It comes from outside the
  // testing library, so act is needed to apply the state changes before the next line.
  act(() => DeviceEventEmitter.emit('hardwareBackPress'));
  // getByText throws if the text is missing, so this line is the check itself.
  screen.getByText(t.subtitleSms);
});
