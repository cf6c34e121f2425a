/*
 * The hook stays undefined while access is still being looked up, becomes true once that is known,
 * and follows at once when the cached permissions lose the inventory right.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setCachedPerms } from '@/api/access';
import { resetLocalData } from '@/store/db';

import { useMayTidy } from './use-may-tidy';

test('who loses the right to tidy the shelf meanwhile takes no more books off it', async () => {
  await resetLocalData();
  const { result } = renderHook(useMayTidy);
  expect(result.current).toBeUndefined();
  await waitFor(() => expect(result.current).toBe(true));
  await act(() => setCachedPerms({ inventory: false }));
  expect(result.current).toBe(false);
});
