/*
 * Tests the two loading hooks of the book page against a test service and the phone's real store.
 * One test follows a book made offline to its new id, the other a scanned book that is merged into
 * another. In both, the hook keeps being called with the old id, as an open page would do.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setCurrentChildId } from '@/api/current-child';
import { retirePlaceholderInto } from '@/api/scanning';
import { getCapsuleState, notify } from '@/capsule';
import { resolveScannedIsbn } from '@/jobs/scanned-isbn';
import { resetLocalData } from '@/store/db';
import { getBook } from '@/store/books';
import { addFamilyNote } from '@/store/family-notes';
import { addLocalBook } from '@/store/scanned-books';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { insert } from '../../../tests/support/rows';
import { signIn } from '../../../tests/support/sign-in';
import { useBookFacts, useBookService } from './use-book';

// Stands in for a page that is always in front. The focus effect becomes an ordinary effect that
// runs again when its function changes.
jest.mock('expo-router', () => ({
  useIsFocused: () => true,
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));

let service: TestService;
beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
});
// The order matters: a sync still running needs the service and the store, so it must come to rest
// before the one closes and the other is emptied.
afterEach(async () => {
  service.between = null;
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
});

test('an open page follows its book when the service gives it another id, and is never empty', async () => {
  const { id: made } = await addLocalBook({ isbn: null, title: 'Grandpa’s ladder' });
  // Takes down the title at every drawing, since a page that is empty for just one drawing would
  // escape a check of the final result.
  const drawn: (string | undefined)[] = [];
  const page = renderHook(() => {
    const { id, facts } = useBookFacts(made);
    drawn.push(facts.data?.book.title);
    return { id, facts };
  });
  await waitFor(() => expect(page.result.current.facts.data).toBeTruthy());
  // The drawings before the first load have no title. They are dropped, so that only those from
  // the sync onwards count.
  drawn.length = 0;
  await act(syncFresh);
  await waitFor(() => expect(page.result.current.id).not.toBe(made));
  const { id } = page.result.current;
  // The old id no longer leads to anything, so from here on the facts can only come from the new
  // id or from what the page remembered.
  expect(await getBook(made)).toBeNull();

  // Remembered facts couldn't contain this note, so its arrival proves that the page reads under
  // the new id.
  await act(async () => void (await addFamilyNote(id, 'Read it slowly', true)));
  await waitFor(() => expect(page.result.current.facts.data!.notes).toHaveLength(1));

  await act(() => insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' }));
  await waitFor(() => expect(page.result.current.facts.data!.child?.id).toBe('mia'));
  await act(() => setCurrentChildId('ben'));
  await waitFor(() => expect(page.result.current.facts.data!.child?.id).toBe('ben'));
  // A single empty drawing would add `undefined` to the set and fail the test.
  expect(new Set(drawn)).toEqual(new Set(['Grandpa’s ladder']));
});

test('a scanned book that has become another one leads on to it, from its page and its notices', async () => {
  const { bookId: scanned } = await resolveScannedIsbn('9799900000018');
  await waitForSyncIdle();
  // The notice is sent while the old id is still valid, so its route has to be changed afterwards.
  notify('Not found', { route: `/book/${scanned}` });
  const page = renderHook(() => {
    const { id, facts } = useBookFacts(scanned);
    useBookService(id);
    return facts.data?.book.id;
  });
  await waitFor(() => expect(page.result.current).toBe(scanned));
  await retirePlaceholderInto(scanned, idOf('stone'));
  await act(syncFresh);
  await waitFor(() => expect(page.result.current).toBe(idOf('stone')));
  // Read anew at each try, because the inbox changes some time after the page does.
  const routes = () => getCapsuleState().inbox.map(({ route }) => route);
  await waitFor(() => expect(routes()).toContain(`/book/${idOf('stone')}`));
});
