/*
 * Tests the rules that turn contributions into rows, texts and routes, and the paging hook against
 * a test service. The mock of expo-router keeps the latest focus handler, so a test can play the
 * return to the page by calling it.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { submitFeedback } from '@/api/contributions';
import { type ContributionItem } from '@/api/wire/contributions';
import { resetLocalData } from '@/store/db';
import { en } from '@/strings/en';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { noteOf, routeOf, subLine, toRows } from './rows';
import { useContributionPages } from './use-pages';

/**
 * The prefix matters: Jest lets a mock factory use an outer variable only if its name begins with
 * "mock".
 */
let mockFocus = () => {};
jest.mock('expo-router', () => ({
  useFocusEffect(onFocus: () => void) {
    // Required inside the function because jest.mock is hoisted above the imports.
    const { useEffect } = jest.requireActual('react');
    mockFocus = onFocus;
    useEffect(() => onFocus(), [onFocus]);
  },
}));

const item = (more: Partial<ContributionItem>): ContributionItem => ({
  id: 'a',
  kind: 'proposal',
  status: 'effective',
  batch_id: null,
  book: { id: 'moon', title: 'Moon', cover_url: null },
  detail: { field: 'pages' },
  reason: null,
  reach: 0,
  is_first: false,
  created_at: '2019-03-05 10:00:00',
  ...more,
});

// The two parts of batch x stand around an item without a batch. They merge at the place of the
// first part, and the pending second part makes the whole row pending.
test('what was sent together is one row, and waits for its last part', () => {
  const [one, two] = [item({ batch_id: 'x' }), item({ id: 'b', batch_id: 'x', status: 'pending' })];
  const rows = toRows([one, item({ id: 'c' }), two]);
  expect(rows.map(({ item: { id, status } }) => `${id} ${status}`)).toEqual([
    'a pending',
    'c effective',
  ]);
  expect(rows.map((row) => subLine(en, row))).toEqual([
    'Submitted correct book info · 2 fields · 3/5/2019',
    'Submitted correct book info · Pages · 3/5/2019',
  ]);
});

test.each([
  ['a list', { kind: 'app_feedback', book: null, detail: { list: 'Bedtime' } }, null],
  ['a cover', { kind: 'cover_shared' }, '/book/moon'],
  ['a note without a book', { kind: 'content_note', book: null }, '/contribution/a'],
])('where %s leads', (_, more, route) => expect(routeOf(item(more))).toBe(route));

test('a reason is told as long as something doesn’t count', () => {
  const reasons = (['superseded', 'effective'] as const).map((status) =>
    noteOf(en, item({ status, reason: 'cover_upgraded' })),
  );
  expect(reasons).toEqual(['Replaced by a clearer cover', '']);
});

// Of 34 contributions the first page holds the newest 30, down to the fifth oldest, which is where
// before=5 continues. Coming back then asks for all 34 in one request, not for the first 30 again.
test('whoever comes back to a long list finds all of it, and nothing of another filter', async () => {
  await resetLocalData();
  const service = await serviceForTest();
  await signIn(service);
  for (let at = 0; at < 34; at += 1) await submitFeedback(`No. ${at}`);
  // Splice empties the record, so each call tells only the queries since the one before. The bare
  // call below discards what sign-in and sending have left there.
  const asked = () =>
    service.heard.splice(0).flatMap((path) => /contributions\??(.*)/.exec(path)?.[1] ?? []);
  asked();

  const { result } = renderHook(useContributionPages);
  const shown = () => result.current.page?.items.length;
  await waitFor(() => expect(shown()).toBe(30));
  await act(result.current.loadMore);
  expect(shown()).toBe(34);
  expect(asked()).toEqual(['limit=30', 'before=5']);
  act(mockFocus);
  await waitFor(() => expect(asked()).toEqual(['limit=34']));

  // The second choice follows before the first can be answered. Only the pending rows may end up
  // on the page.
  act(() => {
    result.current.choose('effective');
    result.current.choose('pending');
  });
  await waitFor(() => expect(result.current.waits).toBeNull());
  expect([result.current.filter, shown()]).toEqual(['pending', 30]);
  await service.close();
});
