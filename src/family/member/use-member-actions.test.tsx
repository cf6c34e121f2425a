/*
 * Checks that a decision about a member takes effect only after a yes. Each case signs in an owner
 * and lets a second phone join by code, then drives the real hooks against a test service. The
 * member is first approved with one right taken away, so that a refused decision can be compared
 * with a known state.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { fetchMe } from '@/api/session';

import { openPhone } from '../../../tests/support/phone';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useFamilyInfo } from '../info/use-family-info';
import { useMemberActions } from './use-member-actions';

// No navigator is rendered here, so the focus effect runs as a plain effect. React is required
// inside the factory because Jest hoists `jest.mock` above the imports.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
// `mockAnswer` is read when a question is asked, not when the mock is set up, so the test can
// change the answer between two calls.
jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
let mockAnswer = '';

type Act = (actions: ReturnType<typeof useMemberActions>) => Promise<unknown>;

// The last column is the role after the yes; `undefined` means that the member is no longer found.
test.each<[string, Act, string | undefined]>([
  ['becomes an admin', ({ setAdmin }) => setAdmin(true), 'admin'],
  ['gets the family', ({ transfer }) => transfer(), 'owner'],
  ['has to go', ({ remove }) => remove(), undefined],
])('who was let in with fewer rights %s after a yes alone', async (_, decide, role) => {
  const service = await serviceForTest();
  await signIn(service);
  const gran = await openPhone(service);
  await gran.signIn('13800000008');
  await gran.session.joinFamilyByCode((await fetchMe()).family!.invite_code);
  const { result } = renderHook(() => {
    const info = useFamilyInfo();
    const member = info.family?.members.find(({ id }) => id !== info.userId) ?? null;
    return { member, actions: useMemberActions(info, member, () => {}) };
  });
  await waitFor(() => expect(result.current.member).toBeTruthy());
  // The id is kept here because the hook's member may be gone after `remove`.
  const { id } = result.current.member!;
  // Asks the service afresh, so the checks don't rest on what the hook has changed locally.
  const known = async () => (await fetchMe()).family!.members.find((member) => member.id === id);

  await act(() => result.current.actions.approve('Gran'));
  await act(() => result.current.actions.savePerm('inventory', false));
  mockAnswer = 'no';
  await act(() => decide(result.current.actions));
  expect(await known()).toMatchObject({
    membership_status: 'active',
    relation: 'Gran',
    role: 'member',
    perms: { inventory: false, log: true },
  });
  mockAnswer = 'yes';
  await act(() => decide(result.current.actions));
  expect((await known())?.role).toBe(role);
  gran.close();
  await service.close();
});
