/*
 * Checks that a deletion confirmed after the hook has been unmounted still removes the reading
 * from the local database.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { resetLocalData } from '@/store/db';
import { addReadingLog, listLogsPage } from '@/store/reading-logs';

import { insertBooks } from '../../../tests/support/rows';
import { useLogChanges } from './use-log-changes';

jest.mock('@/platform/dialog', () => ({
  ask: () => new Promise((resolve) => (mockAnswer = resolve)),
}));
/**
 * Set when the question is asked, so the test chooses the moment of the answer. Jest lets its
 * hoisted mock factory refer to this variable because of the `mock` prefix.
 */
let mockAnswer: (answer: string) => void;

test('a reading is deleted although the page is gone before the yes', async () => {
  await resetLocalData();
  await insertBooks({ id: 'book', shelved: true });
  await addReadingLog('book', null, 10);
  const [log] = await listLogsPage(null);
  const { result, unmount } = renderHook(() => useLogChanges(undefined, false, () => {}));
  act(() => result.current.remove(log!));
  unmount();
  mockAnswer('yes');
  await waitFor(async () => expect(await listLogsPage(null)).toEqual([]));
});
