/*
 * Runs useClosing together with a real session and the local database, and checks the rows that
 * record() writes and the badges that the form promises. openReading() prepares the book, the
 * child and the session; each test then changes the draft, finishes or records. Writes and
 * previews arrive later, so the results are awaited.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setCachedChildId } from '@/api/access';
import { PENDING_LOG_ID } from '@/milestones/milestones';
import { resetLocalData } from '@/store/db';

import { setClock } from '../../../../tests/support/clock';
import { insert, insertBooks, rowsOf } from '../../../../tests/support/rows';
import { SessionProvider, useSession } from '../session';
import { useClosing } from './use-closing';

jest.mock('expo-router', () => ({
  router: { back: () => {}, dismissTo: () => {} },
  // Names the book of the session, so it must match the id that openReading inserts.
  useLocalSearchParams: () => ({ id: 'moon' }),
  useNavigation: () => ({ isFocused: () => true }),
}));

async function openReading() {
  await resetLocalData();
  await insertBooks({ id: 'moon', pages: 144 });
  await insert('children', { id: 'mia', name: 'Mia' });
  await setCachedChildId('mia');
  // Both hooks run in one component under one provider, so that finish() on the session reaches
  // the same state that record() uses.
  const { result } = renderHook(
    () => ({ closing: useClosing({ addChild: () => {} }), session: useSession() }),
    { wrapper: SessionProvider },
  );
  // The child is loaded after the first render. A test that went on earlier would act in a session
  // without one.
  await waitFor(() => expect(result.current.session.child?.id).toBe('mia'));
  return result;
}

test.each([
  ['stays its own', false, null],
  ['is the family’s where the child says so', true, 0],
])('what a child writes at the end of a reading %s', async (_, shareNote, kept) => {
  const result = await openReading();
  act(() => result.current.closing.change({ note: 'Scary', shareNote }));
  act(() => result.current.closing.record());
  await waitFor(async () =>
    expect(await rowsOf('family_notes')).toMatchObject([
      { body: 'Scary', private: kept, child_id: null },
    ]),
  );
});

test('a form that waits until the morning logs the reading of the evening', async () => {
  setClock('2026-03-02T20:00:00');
  const result = await openReading();
  // The reading ends while the clock still says 20:00. record() comes eleven hours later and must
  // not use its own time.
  act(() => result.current.session.finish());
  setClock('2026-03-03T07:00:00');
  act(() => result.current.closing.record());
  await waitFor(async () =>
    expect(await rowsOf('reading_logs')).toMatchObject([{ read_at: '2026-03-02 20:00:00' }]),
  );
});

test('a page before the end takes back what the form has promised of the whole book', async () => {
  const result = await openReading();
  const log = { book_id: 'moon', child_id: 'mia', read_at: '2026-03-01 19:00:00' };
  // Four earlier readings make the present one the fifth, hence 'reread-5'.
  await insert('reading_logs', ...['a', 'b', 'c', 'd'].map((id) => ({ ...log, id })));
  act(() => result.current.session.finish());
  for (const [page, promised] of [
    ['', ['reread-5:moon', 'solo']],
    ['101', ['solo']],
    ['140', ['reread-5:moon', 'solo']],
  ] as const) {
    // Of 144 pages, 101 is too early to count as the whole book, while 140 is near enough. An
    // empty page counts as whole too.
    act(() => result.current.closing.change({ page }));
    await waitFor(() => {
      const fresh = result.current.closing.preview?.fresh ?? [];
      // Keeps the badges of the reading not yet logged, as the four inserted ones may bring their
      // own.
      const brought = fresh.filter(({ log: { id } }) => id === PENDING_LOG_ID);
      expect(brought.map(({ id }) => id)).toEqual(promised);
    });
  }
});
