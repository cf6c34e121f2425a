/*
 * Checks that the quota hook recovers by itself: the first request fails, the network is reported
 * back, and the hook must then clear its failure and hold an answer.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setOnline } from '../../../tests/support/network';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useQuota } from './use-quota';

jest.mock('expo-router', () => ({ useFocusEffect: jest.requireActual('react').useEffect }));

test('an export that was opened without a network can go on as soon as there is one', async () => {
  const service = await serviceForTest({ sample: true });
  await signIn(service);
  service.between = async () => {
    throw new Error('connection lost');
  };
  const { result } = renderHook(() => useQuota(() => {}));
  await waitFor(() => expect(result.current.failure).toBeTruthy());
  // The fault has to be lifted before the network is reported, as that report is what sets off the
  // next request.
  service.between = null;
  act(() => setOnline(true));
  await waitFor(() => expect(result.current).toMatchObject({ failure: null, quota: {} }));
  await service.close();
});
