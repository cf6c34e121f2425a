import { act, renderHook, waitFor } from '@testing-library/react-native';

import { resetLocalData } from '@/store/db';
import { getBook } from '@/store/books';
import { addFamilyNote } from '@/store/family-notes';
import { addLocalBook } from '@/store/scanned-books';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useBookFacts } from './use-book';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));

let service: TestService;
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
});
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
});

test('an open page follows its book when the service gives it another id, and is never empty', async () => {
  const { id: made } = await addLocalBook({ isbn: null, title: 'Grandpa’s ladder' });
  const drawn: (string | undefined)[] = [];
  const page = renderHook(() => {
    const { id, facts } = useBookFacts(made);
    drawn.push(facts.data?.book.title);
    return { id, facts };
  });
  await waitFor(() => expect(page.result.current.facts.data).toBeTruthy());
  drawn.length = 0;
  await act(syncFresh);
  await waitFor(() => expect(page.result.current.id).not.toBe(made));
  const { id } = page.result.current;
  expect(await getBook(made)).toBeNull();

  await act(async () => void (await addFamilyNote(id, 'Read it slowly', true)));
  await waitFor(() => expect(page.result.current.facts.data!.notes).toHaveLength(1));
  expect(new Set(drawn)).toEqual(new Set(['Grandpa’s ladder']));
});
