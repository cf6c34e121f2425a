/*
 * Plays a family's owner on this phone and a second person on another one, both against a test
 * service. The first test holds back or loses answers to see when the invitation may open after a
 * member's removal. The second joins a family before the welcome page is shown and expects that
 * page to lead on to the join page. The mocked dialog, route parameter and focus read variables
 * that the tests change as they go.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { approveMember } from '@/api/family';
import { fetchMe, joinFamilyByCode } from '@/api/session';
import { getCapsuleState } from '@/capsule';
import { confirmLoss } from '@/family/confirm-scope-change';
import { MemberScreen } from '@/family/member/member-screen';
import { FamilyScreen } from '@/family/sheet/family-screen';
import { WelcomeScreen } from '@/family/welcome/welcome-screen';
import { upsertChild } from '@/store/children';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { openPhone } from '../support/phone';
import { opened } from '../support/router';
import { serviceForTest } from '../support/service';
import { signIn } from '../support/sign-in';

jest.mock('expo-router', () => ({
  router: jest.requireActual('../support/router').router,
  useIsFocused: () => true,
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({ id: mockMember }),
  useNavigation: () => ({ isFocused: () => mockInFront, addListener: () => () => {} }),
}));
// Jest lifts these mocks above the imports and lets their factories use outer variables only if
// the names begin with "mock". They are read at call time, so a test can replace the answer
// between two questions.
jest.mock('@/platform/dialog', () => ({ ask: () => mockAnswer }));
let mockAnswer = Promise.resolve('yes');
let mockMember = '';
let mockInFront = true;

const { common, familyPage: t, welcome } = strings('zh');

/** Also finds texts over the family's sheet, which the testing library believes to be hidden. */
const IN_FRONT = { includeHiddenElements: true };

test('after a removal the invitation waits for its new code, and covers nothing opened meanwhile', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const gran = await openPhone(service);
  await gran.signIn('13800000008');
  const { invite_code: former } = (await fetchMe()).family;
  await gran.session.joinFamilyByCode(former);
  const { user_id: userId, family } = await fetchMe();
  // The family has two members by now, and the one who isn't this user is the one to remove.
  mockMember = family.members.find(({ id }) => id !== userId)!.id;
  await approveMember(mockMember);

  render(<MemberScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByText(t.removeRow));
  // The promise runs its callback at once, so arrive holds the real resolver before anything can
  // call it.
  let arrive = () => {};
  const slow = new Promise<void>((go) => (arrive = go));
  // Emptied so that the GET /me awaited below can only be one sent from here on.
  service.heard.length = 0;
  // '/me' waits until arrive is called. Other requests do reach the service and take effect there,
  // but the phone sees a lost connection.
  service.between = async ({ path }, answer) => {
    if (path === '/me') return slow.then(answer);
    await answer();
    throw new Error('The network connection was lost');
  };
  // The page loads the family again: the member may be removed, although the answer was lost.
  await waitFor(() => expect(service.heard).toContain('GET /me'));

  render(<FamilyScreen />, { wrapper: OnPhone });
  const invite = await screen.findByRole('button', { name: t.qrTitle });
  const isOpen = () => screen.queryByText(t.qrHint, IN_FRONT) !== null;
  const aMoment = () => act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  // Pressed while the reload is still held back, so the invitation has to wait.
  fireEvent.press(invite);
  await aMoment();
  // Noted now and checked after arrive, when another page is in front: the invitation must not
  // open then either.
  const openedEarly = isOpen();
  mockInFront = false;
  arrive();
  await aMoment();
  expect([openedEarly, isOpen()]).toEqual([false, false]);

  mockInFront = true;
  let read = (_: string) => {};
  // This promise stays pending, so the question about leaving remains open while the test looks
  // for the invitation.
  mockAnswer = new Promise((resolve) => (read = resolve));
  fireEvent.press(invite);
  fireEvent.press(screen.getByText(t.leaveThisFamily));
  await aMoment();
  expect(isOpen()).toBe(false);

  await act(async () => read('ok'));
  mockAnswer = new Promise((resolve) => (read = resolve));
  await upsertChild({ name: 'Mia', birthday: null });
  // Not awaited here, because it may settle only once the question is answered further down.
  const mayLeave = confirmLoss();
  await aMoment();
  fireEvent.press(invite);
  await aMoment();
  expect(isOpen()).toBe(false);

  await act(async () => read('wait'));
  await mayLeave;
  fireEvent.press(invite);
  // The held promise was resolved long ago, so '/me' is answered normally again. The code shown
  // has to be the one the service gives now.
  const { invite_code: code } = (await fetchMe()).family;
  await waitFor(() => expect(screen.queryByLabelText(code, IN_FRONT)).toBeTruthy());

  // She follows the new invitation while it is still on the screen.
  service.between = null;
  // Gran was removed, so she signs in anew before she uses the new code.
  await gran.signIn('13800000008');
  await gran.session.joinFamilyByCode(code);
  fireEvent.press(await screen.findByText(common.back, IN_FRONT));
  await screen.findByText(t.pendingWaiting(1));
  gran.close();
  await service.close();
});

test('a welcome page that was loaded again adds no children to the family that invited its user', async () => {
  const service = await serviceForTest();
  const mum = await openPhone(service);
  await mum.signIn('13800000008');
  const { invite_code: code } = (await mum.session.fetchMe()).family;
  await signIn(service);
  // The user already belongs with the invitation when the welcome page mounts, as after a reload.
  await joinFamilyByCode(code);

  render(<WelcomeScreen />, { wrapper: OnPhone });
  fireEvent.changeText(screen.getByLabelText(welcome.nameLabel), '小姨');
  // The page's main button lives in the capsule's state and not among the rendered views, so its
  // handler is called directly.
  await act(async () => getCapsuleState().action!.onPress());
  await waitFor(() =>
    expect(opened).toContainEqual(expect.objectContaining({ pathname: '/join-family' })),
  );
  mum.close();
  await service.close();
});
