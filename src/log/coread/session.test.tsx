/*
 * Runs the reading session as a hook inside its provider, on top of the local store, while the
 * clock, the route's parameters and the app's return to the front are in the tests' hands. The
 * tests fill the store, open the session and, where time matters, move the clock before the next
 * step. Unmounting and rendering anew stands for a restart: the second session finds only what was
 * stored. The parameters are shared by all tests, so they have to be set before the render that
 * should see them.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setCachedChildId } from '@/api/access';
import { setCurrentChildId } from '@/api/current-child';
import { resetLocalData } from '@/store/db';
import { addFamilyVocab, deleteFamilyVocab } from '@/store/vocabulary';

import { setClock } from '../../../tests/support/clock';
import { insert, insertBooks } from '../../../tests/support/rows';
import { SessionProvider, useSession } from './session';
import { clearTimer } from './timer';

/**
 * The session's own listener, caught by the mock below so that a test can call it. The prefix is
 * needed: Jest moves `jest.mock` above the imports and refuses other outer variables in its
 * factory.
 */
let mockWake: (inFront: boolean) => void;
jest.mock('@/platform/app-state', () => ({
  isAppActive: () => true,
  onAppActive(listener: (inFront: boolean) => void) {
    mockWake = listener;
    return () => undefined;
  },
}));
let mockParams: object = { id: 'moon' };
jest.mock('expo-router', () => ({ useLocalSearchParams: () => mockParams }));

/**
 * The clock has to move first, because the listener compares the start of the reading with the
 * current time as soon as it is called.
 */
const comeBack = (at: string) =>
  act(() => {
    setClock(at);
    mockWake(true);
  });

// A start less than three hours old is kept: 150 minutes away and 25 more make 175. At exactly 180
// minutes it is too old and becomes null for a parent, while a child's device starts again at the
// moment of return, which leaves just the 25. A start in the future becomes the moment of return
// for both.
test.each([
  ['a child after ten minutes', true, '2026-03-02T20:10:00', 35],
  ['a child the next evening', true, '2026-03-03T20:00:00', 25],
  ['a child whose clock was set back', true, '2026-03-02T19:00:00', 25],
  ['a parent after almost three hours', false, '2026-03-02T22:30:00', 175],
  ['a parent after three hours', false, '2026-03-02T23:00:00', null],
  ['a parent whose clock was set back', false, '2026-03-02T19:00:00', 25],
])('%s goes on reading, or begins anew', async (_, isChild, back, minutes) => {
  setClock('2026-03-02T20:00:00');
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' });
  await setCachedChildId(isChild ? 'mia' : null);
  const { result } = renderHook(useSession, { wrapper: SessionProvider });
  await waitFor(() => expect(result.current.child?.id).toBe('mia'));
  // On a child's device the timer starts by itself, but only after the stored timer and the access
  // have been read, hence the wait.
  if (!isChild) act(() => result.current.start());
  await waitFor(() => expect(result.current.startedAt).not.toBeNull());

  comeBack(back);
  if (minutes === null) return expect(result.current.startedAt).toBeNull();
  setClock(new Date(new Date(back).getTime() + 25 * 60_000).toISOString());
  act(() => result.current.finish());
  expect(result.current.minutes).toBe(minutes);
  // The closing form is still open days later, with the same minutes.
  comeBack('2026-03-05T20:00:00');
  expect([result.current.phase, result.current.minutes]).toEqual(['after', minutes]);
});

// The form waits for twelve hours from the end at 20:20. Eight in the morning is 11 hours 40
// minutes later, the next evening 23 hours 40 minutes. A check-in with a log of its own doesn't
// take over a finished reading, however recent, and opens a new one.
test.each([
  ['half an hour later', '2026-03-02T20:50:00', {}, 'after'],
  ['the next morning', '2026-03-03T08:00:00', {}, 'after'],
  ['at the next check-in, which is another', '2026-03-02T20:50:00', { logId: 'next' }, 'read'],
  ['the next evening, when another begins', '2026-03-03T20:00:00', {}, 'read'],
])('a finished reading that the phone has closed, %s', async (_, later, checkIn, phase) => {
  setClock('2026-03-02T20:00:00');
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  mockParams = { id: 'moon' };
  const evening = renderHook(useSession, { wrapper: SessionProvider });
  await waitFor(() => expect(evening.result.current.book).not.toBeNull());
  act(() => evening.result.current.start());
  setClock('2026-03-02T20:20:00');
  await act(async () => evening.result.current.finish());
  evening.unmount();

  // The next reading is for another child.
  await setCurrentChildId('ben');
  setClock(later);
  mockParams = { id: 'moon', ...checkIn };
  const { result } = renderHook(useSession, { wrapper: SessionProvider });
  await waitFor(() => expect(result.current.book).not.toBeNull());
  // A restored form keeps Mia and her 20 minutes although Ben is the current child by now. A
  // reading that hasn't begun counts as one minute.
  const [id, minutes] = phase === 'after' ? ['mia', 20] : ['ben', 1];
  expect(result.current).toMatchObject({ phase, minutes, child: { id } });
});

test('the last reading is one of the child who is read to, or of nobody in particular', async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  await insert(
    'reading_logs',
    { id: 'all', book_id: 'moon', child_id: null, read_at: '2026-03-01 20:00:00' },
    { id: 'ben', book_id: 'moon', child_id: 'ben', read_at: '2026-03-02 20:00:00' },
  );
  const { result } = renderHook(useSession, { wrapper: SessionProvider });
  await waitFor(() => expect(result.current.child?.id).toBe('mia'));
  expect(result.current.lastLog?.id).toBe('all');
  // The logs are loaded already, and the choice only changes which of them fits, so no wait is
  // needed.
  act(() => result.current.chooseChild('ben'));
  expect(result.current.lastLog?.id).toBe('ben');
});

test('a reading that was checked in still is after a restart, until the next check-in', async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  const at = '2026-03-02 20:00:00';
  const checkIn = { id: 'checked', child_id: 'ben', mode: 'solo' };
  await insert('reading_logs', { ...checkIn, book_id: 'moon', read_at: at });
  for (const params of [{ id: 'moon', logId: 'checked' }, { id: 'moon' }]) {
    mockParams = params;
    const { result, unmount } = renderHook(useSession, { wrapper: SessionProvider });
    await waitFor(() => expect(result.current.child?.id).toBe('ben'));
    expect(result.current).toMatchObject({ logId: 'checked', mode: 'solo' });
    // A timer without a start isn't stored. The next round has no log id in its route and can get
    // `checked` only from what is stored here.
    act(() => result.current.start());
    unmount();
  }
  mockParams = { id: 'moon', logId: 'next' };
  const { result } = renderHook(useSession, { wrapper: SessionProvider });
  await waitFor(() => expect(result.current.book).not.toBeNull());
  expect(result.current).toMatchObject({ logId: 'next', startedAt: null });
});

// Mia's reading begins at 20:00. Ben's check-in moves it into `before`, and clearing his timer
// stores it as the current one again, so at 20:15 it has run for 15 minutes. Ben's has 5 if he
// started at 20:10, and otherwise counts as 1.
test.each([
  ['is read to the end', true],
  ['is left as it is', false],
])('a check-in for one child %s, and a sibling’s reading goes on', async (_, reads) => {
  setClock('2026-03-02T20:00:00');
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
  mockParams = { id: 'moon' };
  const open = async (startsAtOnce = false) => {
    const { result, unmount } = renderHook(useSession, { wrapper: SessionProvider });
    // This comes before the children are loaded, so the session notes Mia as the reader
    // afterwards. Ben's check-in is told apart from her reading by that note.
    if (startsAtOnce) act(() => result.current.start());
    await waitFor(() => expect(result.current.book).not.toBeNull());
    return { result, unmount };
  };
  (await open(true)).unmount();

  setClock('2026-03-02T20:10:00');
  const read_at = '2026-03-02 20:10:00';
  await insert('reading_logs', { id: 'bens', book_id: 'moon', child_id: 'ben', read_at });
  await setCurrentChildId('ben');
  mockParams = { id: 'moon', logId: 'bens' };
  const { result, unmount } = await open();
  expect(result.current).toMatchObject({ child: { id: 'ben' }, startedAt: null });
  if (reads) act(() => result.current.start());
  setClock('2026-03-02T20:15:00');
  if (reads) act(() => result.current.finish());
  expect(result.current).toMatchObject({ logId: 'bens', minutes: reads ? 5 : 1 });
  await clearTimer('moon');
  unmount();

  mockParams = { id: 'moon' };
  const again = await open();
  act(() => again.result.current.finish());
  expect(again.result.current).toMatchObject({ child: { id: 'mia' }, logId: null, minutes: 15 });
});

test('a word that was marked by mistake doesn’t count', async () => {
  await resetLocalData();
  const { result } = renderHook(useSession, { wrapper: SessionProvider });
  const [wrong, right] = [
    await addFamilyVocab('moon', 'aple', null),
    await addFamilyVocab('moon', 'apple', null),
  ];
  act(() => [wrong, right].forEach(result.current.wordAdded));
  await waitFor(() => expect(result.current.added.words).toEqual([right, wrong]));
  // The session's own list still holds the id. It drops out because the words, once loaded again,
  // no longer contain it.
  await act(() => deleteFamilyVocab(wrong));
  await waitFor(() => expect(result.current.added.words).toEqual([right]));
});
