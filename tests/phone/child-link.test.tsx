import { render, waitFor } from '@testing-library/react-native';

import { ChildSetupScreen } from '@/family/kid/child-setup-screen';
import { kvSet } from '@/store/kv';
import { strings } from '@/strings';
import { LAST_SYNCED_AT } from '@/sync/state';

import { SAMPLE_PHONE } from '../../service/sample/cast';
import { serviceForTest } from '../support/service';
import { signIn } from '../support/sign-in';

const mockSeen: string[] = [];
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

const ASKED = ['/(tabs)', t.askAdmin(['妈妈', '爸爸'])];

test.each([
  ['an admin sets the device up', SAMPLE_PHONE, null, ['/(tabs)/settings']],
  ['a member hears whom to ask', GRANDPA, null, ASKED],
  // The browser has loaded the page again in the middle of the first sync.
  ['so does one whose phone only knows the books', GRANDPA, '2027-01-01T08:00:00Z', ASKED],
])('right after signing in with a child’s link, %s', async (_, phone, syncedAt, seen) => {
  const service = await serviceForTest({ sample: true });
  await signIn(service, phone);
  if (syncedAt) await kvSet(LAST_SYNCED_AT, syncedAt);
  mockSeen.length = 0;
  render(<ChildSetupScreen />);
  await waitFor(() => expect(mockSeen).toEqual(seen));
  await service.close();
});
