/*
 * Checks where the setup of a child's device leads right after signing in. The imitated router and
 * dialog write into the same array, `mockSeen`, so one comparison covers the pages, the questions
 * and their order. The cases differ in who signs in and in how far the first sync has come.
 */
import { render, waitFor } from '@testing-library/react-native';

import { listChildDevices } from '@/api/family';
import { ChildSetupScreen } from '@/family/kid/child-setup-screen';
import { upsertChild } from '@/store/children';
import { kvSet } from '@/store/kv';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';
import { LAST_SYNCED_AT } from '@/sync/state';

import { SAMPLE_PHONE } from '../../service/sample/cast';
import { serviceForTest } from '../support/service';
import { signIn } from '../support/sign-in';

/**
 * It outlives a single test, so each test empties it just before rendering.
 */
const mockSeen: string[] = [];
/**
 * One object for all renders, as an effect that depends on it would run again if it were new each
 * time.
 */
const mockNavigation = { isFocused: () => true };
jest.mock('expo-router', () => ({
  router: { dismissTo: (page: string) => mockSeen.push(page) },
  useNavigation: () => mockNavigation,
}));
jest.mock('@/platform/dialog', () => ({
  ask: async ({ title }: { title: string }) => mockSeen.push(title),
}));
const GRANDPA = '13800000003';
const { kidEntry: t } = strings('zh');

/**
 * The page changes first, then the dialog names the admins of the sample family.
 */
const ASKED = ['/(tabs)', t.askAdmin(['妈妈', '爸爸'])];

test.each([
  ['an admin sets the device up', SAMPLE_PHONE, null, ['/(tabs)/settings']],
  ['a member hears whom to ask', GRANDPA, null, ASKED],
  // The browser has loaded the page again in the middle of the first sync.
  ['so does one whose phone only knows the books', GRANDPA, '2027-01-01T08:00:00Z', ASKED],
])('right after signing in with a child’s link, %s', async (_, phone, syncedAt, seen) => {
  const service = await serviceForTest({ sample: true });
  await signIn(service, phone);
  // Leaves a time of syncing on the phone, although this test never waits for a sync itself.
  if (syncedAt) await kvSet(LAST_SYNCED_AT, syncedAt);
  mockSeen.length = 0;
  render(<ChildSetupScreen />);
  await waitFor(() => expect(mockSeen).toEqual(seen));
  await service.close();
});

test('a child whose profile was made a moment ago gets its device as well', async () => {
  const service = await serviceForTest();
  await signIn(service);
  await syncFresh();
  const id = await upsertChild({ name: '米米', birthday: null });
  // Set after the first sync, and slows down later ones by 100 ms. The screen thus starts while
  // the service may not yet know the new child.
  service.between = async ({ path }, answer) => {
    if (path === '/sync') await new Promise((resolve) => setTimeout(resolve, 100));
    return answer();
  };
  mockSeen.length = 0;
  render(<ChildSetupScreen />);
  await waitFor(() => expect(mockSeen).toEqual([`/(tabs)/settings?childDevice=${id}`]));
  // The question goes to the service, so an answer for this id shows that the child has arrived
  // there. It has no device so far.
  expect(await listChildDevices(id)).toMatchObject({ devices: [] });
  await service.close();
});
