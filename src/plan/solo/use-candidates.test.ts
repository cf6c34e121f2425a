/*
 * Runs the candidates hook against a sample service and a real local store, to see which next
 * books stay, leave or get replaced. Most tests load five books, change the store and then raise
 * reloadKey, as the tab does when it loads again. The last one starts without a connection and
 * lets a later sync bring the books. Sync work has to settle before a service is closed, or it
 * would still be calling it.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { markAway } from '@/store/away';
import { getDb } from '@/store/db';
import { addReadingLog } from '@/store/reading-logs';
import { sync, syncFresh, waitForSyncIdle } from '@/sync';

import { childId } from '../../../service/sample/cast';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useCandidates } from './use-candidates';

// The hook is rendered outside any navigator, so focus is replaced by a plain effect that runs on
// mount and whenever the callback changes.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));

const reader = childId('guoguo');

/**
 * Signs in and syncs before the hook is rendered, so that the store has the child and its shelf by
 * then. Only reloadKey varies between renders; child, count and candKey stay fixed.
 */
async function openPicks() {
  const service = await serviceForTest({ sample: true });
  await signIn(service);
  await sync();
  const child = { childId: reader, count: 5, candKey: 0 };
  const picks = renderHook((reloadKey: number) => useCandidates({ ...child, reloadKey }), {
    initialProps: 0,
  });
  return { service, ...picks };
}

test('a book that the child has just read is no next book, though the others are kept', async () => {
  const { service, result, rerender } = await openPicks();
  const ids = () => result.current.entries?.map(({ book_id }) => book_id);
  await waitFor(() => expect(ids()).toHaveLength(5));
  // Four books are expected afterwards, not five: the batch is still recent, so raising the key
  // filters it without fetching a replacement.
  const [first, ...others] = ids()!;
  await addReadingLog(first!, childId('tuanzi'));
  await addReadingLog(first!, reader);
  act(() => rerender(1));
  await waitFor(() => expect(ids()).toEqual(others));
  await waitForSyncIdle();
  await service.close();
});

test('next books that are kept leave with the shelf, and show the covers that they have by now', async () => {
  const { service, result, rerender } = await openPicks();
  const shown = () => result.current.entries?.map(({ book }) => [book.id, book.cover_url]);
  await waitFor(() => expect(shown()).toHaveLength(5));
  const [[gone], [changed], ...others] = shown() as [string, string][];
  // One book leaves the shelf and another gets a new cover directly in the database. The reload
  // has to notice both and keep the order of the rest.
  await markAway(gone!, 'given');
  const db = await getDb();
  await db.run(`UPDATE family_books SET cover_url = 'ours' WHERE book_id = ?`, [changed!]);
  act(() => rerender(1));
  await waitFor(() => expect(shown()).toEqual([[changed, 'ours'], ...others]));
  await waitForSyncIdle();
  await service.close();
});

test('others come once all next books have left with a borrowed batch', async () => {
  const { service, result, rerender } = await openPicks();
  const shown = () => result.current.entries?.map(({ book }) => book.id);
  await waitFor(() => expect(shown()).toHaveLength(5));
  const gone = shown()!;
  // With all five gone the hook fetches again even though the batch is recent, and it syncs first,
  // so that the service stops proposing the same books.
  for (const id of gone) await markAway(id, 'returned');
  act(() => rerender(1));
  // Leaves out the old ids, so the wait cannot be met by the first batch.
  const others = () => shown()!.filter((id) => !gone.includes(id));
  await waitFor(() => expect(others()).toHaveLength(5));
  await waitForSyncIdle();
  await service.close();
});

test('next books that could not be had come with the connection, though nothing else is new', async () => {
  const service = await serviceForTest({ sample: true });
  await signIn(service);
  await syncFresh();
  await syncFresh();
  // Requests fail from here on. The hook reports offline only if no candidates are cached for the
  // child either.
  service.between = () => Promise.reject(new Error('connection lost'));
  const child = { childId: childId('doubao'), count: 5, candKey: 0, reloadKey: 0 };
  const { result } = renderHook(() => useCandidates(child));
  await waitFor(() => expect(result.current.offline).toBe(true));
  service.between = null;
  // Neither key changes here. The failed fetch recorded no time of success, so the sync that now
  // gets through finds the candidates out of date and fetches them.
  await act(async () => void (await syncFresh()));
  await waitFor(() => expect(result.current.entries).toHaveLength(5));
  await service.close();
});
