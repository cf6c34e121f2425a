import { act, renderHook, waitFor } from '@testing-library/react-native';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useFamilyInfo } from '../info/use-family-info';
import { useFamilyActions } from './use-family-actions';

jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));

test('a change whose answer was lost is shown as the service has it', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const { result } = renderHook(() => {
    const info = useFamilyInfo();
    return { info, actions: useFamilyActions(info, { toRelation: () => {} }) };
  });
  await waitFor(() => expect(result.current.info.live).toBe(true));
  const before = result.current.info.family!.require_approval;
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (path === '/family/approval') throw new Error('connection lost');
    return given;
  };
  await act(() => result.current.actions.setApproval(!before));
  await waitFor(() => expect(result.current.info.family!.require_approval).toBe(!before));
  await service.close();
});
