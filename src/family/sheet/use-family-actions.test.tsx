/*
 * Runs the family actions together with the real info hook against a test service. Each test opens
 * its own service through openSheet and closes it at the end. By replacing service.between, a test
 * can delay a request, or lose it before or after it was answered, and then compare what the hook
 * shows with what the service or the phone has stored.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { fetchMe } from '@/api/session';
import { countChildren, upsertChild } from '@/store/children';
import { kvGet } from '@/store/kv';
import { syncFresh } from '@/sync';

import { openPhone } from '../../../tests/support/phone';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { useFamilyInfo } from '../info/use-family-info';
import { useFamilyActions } from './use-family-actions';

// The hook is rendered without a navigator, so a plain effect stands in for the focus. React is
// required inside because Jest moves the mock above the imports.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));

jest.mock('@/platform/dialog', () => ({ ask: async () => mockAnswer }));
/**
 * Read only when a dialog asks, so it may be declared below the mock. Jest lets a mock factory use
 * outer variables if their names begin with mock.
 */
let mockAnswer = '';

async function openSheet() {
  const service = await serviceForTest();
  await signIn(service);
  const toRelation = jest.fn();
  const { result } = renderHook(() => {
    const info = useFamilyInfo();
    return { info, actions: useFamilyActions(info, { toRelation }) };
  });
  // From here on the tests read info.family without a check for null.
  await waitFor(() => expect(result.current.info.live).toBe(true));
  return { service, result, toRelation };
}

test('what was not sent yet keeps the phone in its family, until the user lets it go', async () => {
  const { service, result } = await openSheet();
  // Fails before answer is called, so the child added below stays unsent.
  service.between = async ({ path }, answer) => {
    if (path === '/sync') throw new Error('connection lost');
    return answer();
  };
  const home = await kvGet('active_family_id');
  await upsertChild({ name: 'Mia', birthday: null });
  const create = () => act(() => result.current.actions.create('Grandparents'));
  mockAnswer = 'wait';
  await create();
  expect(await kvGet('active_family_id')).toBe(home);
  expect(await countChildren()).toBe(1);
  mockAnswer = 'go';
  await create();
  expect(await kvGet('active_family_id')).not.toBe(home);
  expect(await countChildren()).toBe(0);
  await service.close();
});

test('a change whose answer was lost is shown as the service has it', async () => {
  const { service, result } = await openSheet();
  const before = result.current.info.family!.require_approval;
  // Calls answer first and fails afterwards: the service has made the change, but the phone hears
  // only of an error.
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (path === '/family/approval') throw new Error('connection lost');
    return given;
  };
  await act(() => result.current.actions.setApproval(!before));
  await waitFor(() => expect(result.current.info.family!.require_approval).toBe(!before));
  await service.close();
});

test('a switch stays where it was moved last, whatever answers come late', async () => {
  const { service, result } = await openSheet();
  const before = result.current.info.family!.require_approval;
  // Sent all at once, the second request, which sets the old value, would be handled last: after
  // 90 ms, the third after 60.
  const delays = [30, 90, 60];
  let deliver = () => {};
  // Holds back the answer to /me, which is made before the switch moves. The reload thus ends last
  // and brings the old value.
  const isSaved = new Promise<void>((resolve) => (deliver = resolve));
  service.between = async ({ path }, answer) => {
    if (path === '/family/approval') await new Promise((go) => setTimeout(go, delays.shift()));
    const given = await answer();
    if (path === '/me') await isSaved;
    return given;
  };
  // Leaves out the requests made while the sheet opened.
  const heard = service.heard.length;
  const looked = result.current.info.reload();
  await waitFor(() => expect(service.heard.slice(heard)).toContain('GET /me'));
  await act(async () => {
    await Promise.all([!before, before, !before].map(result.current.actions.setApproval));
    deliver();
    await looked;
  });
  expect(result.current.info.family!.require_approval).toBe(!before);
  expect((await fetchMe()).family.require_approval).toBe(!before);
  await service.close();
});

test('an invitation asks only newcomers who they are to the child', async () => {
  const { service, result, toRelation } = await openSheet();
  const neighbour = await openPhone(service);
  await neighbour.signIn('13800000002');
  const theirs = (await neighbour.session.fetchMe()).family;
  const own = result.current.info.family!;
  // The order matters: the neighbour's family is new to the user and leads to the relation page,
  // the own one doesn't, so the count stays at 1.
  for (const { id, invite_code } of [theirs, own]) {
    await act(() => result.current.actions.join(invite_code));
    expect(await kvGet('active_family_id')).toBe(id);
    expect(toRelation).toHaveBeenCalledTimes(1);
  }
  neighbour.close();
  await service.close();
});

test('who renames the family is told so once, and who leaves its former name changes nothing', async () => {
  const { service, result } = await openSheet();
  const { name } = result.current.info.view!;
  await act(() => result.current.actions.rename('Nest', name));
  // The text equals the name that the editor began with, so nothing is sent and the family is
  // still called Nest.
  await act(() => result.current.actions.rename(name, name));
  await syncFresh();
  const titles = (await told()).map(([title]) => title);
  expect(titles.filter((title) => title!.includes('Nest'))).toHaveLength(1);
  expect((await fetchMe()).family.name).toBe('Nest');
  await service.close();
});
