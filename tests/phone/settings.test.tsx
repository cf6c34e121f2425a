/*
 * Checks three settings pages against a test service that is started and signed in to anew for
 * each test. They cover ending an account whose family needs a new owner, exporting the shelf by
 * mail, and changing the language during a sync. Two of the tests step between the service and the
 * phone to fail or delay a sync.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { approveMember } from '@/api/family';
import { createFamily, fetchMe } from '@/api/session';
import { getCapsuleState } from '@/capsule';
import { DeactivateScreen } from '@/settings/account/deactivate-screen';
import { ExportScreen } from '@/settings/export/export-screen';
import { LanguageScreen } from '@/settings/preferences/language-screen';
import { listChildren, upsertChild } from '@/store/children';
import { ensureOnShelf } from '@/store/shelf';
import { strings } from '@/strings';
import { sync, syncFresh } from '@/sync';

import { idOf } from '../../service/catalogue/books';
import { OnPhone } from '../support/on-phone';
import { openPhone } from '../support/phone';
import { rowsOf } from '../support/rows';
import { serviceForTest, type TestService } from '../support/service';
import { signIn } from '../support/sign-in';

jest.mock('expo-router', () => ({
  router: { dismissTo: () => {} },
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useNavigation: () => ({}),
}));
const t = strings('zh');

let service: TestService;
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
});
afterEach(() => service.close());

test('a family that has to be handed over before the account ends is there at once', async () => {
  await upsertChild({ name: 'Mia', birthday: null });
  const dad = await openPhone(service);
  await dad.signIn('13800000002');
  await dad.session.joinFamilyByCode((await fetchMe()).family.invite_code);
  await approveMember((await dad.session.fetchMe()).user_id);
  dad.close();
  // Mia has to reach the service before the next line moves this user to a new family, since the
  // page is expected to bring her back from the old one.
  await syncFresh();
  await createFamily();
  render(<DeactivateScreen />, { wrapper: OnPhone });
  fireEvent.press(await screen.findByText(t.deactivatePage.switchAndTransfer));
  await waitFor(async () => expect(await listChildren()).toMatchObject([{ name: 'Mia' }]));
});

test('an export has what was shelved just now, and goes out although a sync fails', async () => {
  const { emailLabel, remaining, sentToast, usedUp } = t.exportPage;
  // Stands in for the mail server and accepts whatever it is given, so no mail leaves the test.
  Object.assign(service.service, { mail: { sendMail: async () => undefined } });
  await ensureOnShelf(idOf('ducks'));
  render(<ExportScreen />, { wrapper: OnPhone });
  const field = screen.getByLabelText(emailLabel);
  fireEvent.changeText(field, 'mum@example.org');
  // The allowance must be on the screen before the form is sent. It then falls from 2 to 1, and
  // the second export below uses it up.
  await screen.findByText(remaining(2, 30));
  fireEvent(field, 'submitEditing');
  await screen.findByText(remaining(1, 30));
  // The book was shelved just before, without a sync by the test, and still counts as the 1 in
  // this message.
  expect(getCapsuleState().inbox[0]!.title).toBe(sentToast(1, 0));

  service.between = async ({ path }, answer) => {
    if (path === '/sync') throw new Error('The network connection was lost');
    return answer();
  };
  fireEvent(field, 'submitEditing');
  // The pattern accepts whatever value the message has in that place.
  await screen.findByText(new RegExp(usedUp('.*')));
});

test('the service’s lists follow a language that is chosen while a sync runs', async () => {
  render(<LanguageScreen />, { wrapper: OnPhone });
  service.between = async ({ path }, answer) => {
    // The answer is fetched before the language changes and handed over afterwards, so it belongs
    // to the old language. Clearing the hook first lets later syncs pass untouched.
    const given = await answer();
    if (path !== '/sync') return given;
    service.between = null;
    fireEvent.press(screen.getByText('English'));
    await screen.findByText(strings('en').languagePage.title);
    return given;
  };
  await sync();
  const titles = async () => (await rowsOf('book_lists')).map(({ title }) => title);
  // An English title can arrive only if the lists are asked for again after that outdated answer.
  await waitFor(async () => expect(await titles()).toContain('Ten minutes before sleep'));
});
