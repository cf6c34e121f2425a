import { renderHook, waitFor } from '@testing-library/react-native';

import { upsertChild } from '@/store/children';
import { addReadingLog } from '@/store/reading-logs';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useStatementForm } from './use-statement-form';

jest.mock('expo-router', () => ({ useFocusEffect: () => {} }));

test('a statement has the reading that was logged a moment ago', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const child = await upsertChild({ name: 'Mia', birthday: null });
  await syncFresh();
  await addReadingLog(idOf('baleine'), child, 15);
  const { result } = renderHook(() => useStatementForm(child));
  await waitFor(() => expect(result.current.mayGenerate).toBe(true));
  const { rows } = await result.current.generate();
  expect(rows).toMatchObject([{ minutes: 15 }]);
  await waitForSyncIdle();
  await service.close();
});
