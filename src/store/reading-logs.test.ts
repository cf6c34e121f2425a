/*
 * Follows reading logs from writing to paging, counting and reactions, on local data that is reset
 * before each test. New logs and changes go through the store functions, which also settle plan
 * picks in the same transaction; logs that need exact times, ids or damaged values are inserted
 * directly. Several of these share one `read_at`, so that the tie-breaks by id or rowid decide the
 * order.
 */
import { resetLocalData } from './db';
import { kvSet } from './kv';
import { isPlanPicked } from './plan-picks';
import { getMyReaction, listReactionLogs, saveReadingFeedback } from './reactions';
import {
  addReadingLog,
  countLogsByMode,
  countLogsInMonth,
  countLogsInRange,
  getLatestLogIdBy,
  listLogsPage,
  onReadingLogged,
  updateReadingLog,
} from './reading-logs';
import { setClock } from '../../tests/support/clock';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(async () => {
  await resetLocalData();
  await insertBooks({ id: 'bear' }, { id: 'moon' });
  // Born on the 31st, so that an age in months depends on the day as well as the month.
  await insert('children', { id: 'mia', name: 'Mia', birthday: '2020-01-31' });
});
// Undoes the fixed clock and the silenced `console.warn`, which would otherwise leak into the next
// test.
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('a reading carries who wrote it, the age of the child, and settles the plan pick', async () => {
  await kvSet('user_id', 'u1');
  await kvSet('family_members', '[{"id":"u1","relation":"","display_name":"Ann"}]');
  // 'bear' belongs to 'box', so reading 'bear' must end the pick of the set too.
  await insert('set_members', { set_id: 'box', book_id: 'bear' });
  await insert(
    'plan_picks',
    { id: 'p1', child_id: 'mia', book_id: 'bear' },
    { id: 'p2', child_id: null, book_id: 'bear' },
    { id: 'p3', child_id: 'mia', book_id: 'box' },
  );
  // Throws on the first call only, since a listener can't be removed and stays for the later
  // tests. The log must be stored and its id returned all the same.
  const heard = jest.fn().mockImplementationOnce(() => {
    throw new Error('the reminder is broken');
  });
  onReadingLogged(heard);
  jest.spyOn(console, 'warn').mockImplementation();

  const options = { finished: true };
  // Month 2 is March: on 30 March a child born on 31 January is one day short of two months, so
  // the age is 1.
  const id = await addReadingLog('bear', 'mia', 15, null, new Date(2020, 2, 30, 20), options);

  expect(heard).toHaveBeenCalledTimes(1);
  expect(await rowsOf('reading_logs')).toMatchObject([
    { user_name: 'Ann', age_months: 1, finished: 1, untimed: null, dirty: 1, duration_min: 15 },
  ]);
  // 'p2' stays because a pick for no particular child matches only a log without a child.
  expect(await rowsOf('plan_picks', 'deleted = 0')).toMatchObject([{ id: 'p2' }]);
  // The log now belongs to no particular child, so the pick for no particular child ends.
  await updateReadingLog(id, { child_id: null });
  expect(await isPlanPicked('bear', null)).toBe(false);
});

test('moving a log to another day counts as writing it down now', async () => {
  setClock('2024-05-01T20:00');
  // Logged days late, so it doesn't count for the streak.
  const id = await addReadingLog('bear', 'mia', 10, null, new Date('2024-04-28T18:00'));
  setClock('2024-05-03T09:00');
  // False is turned into undefined, so it neither sets nor clears the mark.
  await updateReadingLog(id, { untimed: false });
  // Still 28 April, so only the time changes and `logged_at` stays.
  await updateReadingLog(id, { read_at: '2024-04-28 18:30:00' });
  expect(await rowsOf('reading_logs')).toMatchObject([{ logged_at: '2024-05-01 20:00:00' }]);
  // The day is compared before the row is patched; afterwards both days would be equal and
  // `logged_at` would never move.
  await updateReadingLog(id, { read_at: '2024-04-30 18:30:00', finished: true });
  expect(await rowsOf('reading_logs')).toMatchObject([
    {
      logged_at: '2024-05-03 09:00:00',
      read_at: '2024-04-30 18:30:00',
      finished: 1,
      untimed: null,
    },
  ]);
});

// With 200 pages, 200 → 30 clears the mark, and a page taken out counts as 0. In the last case the
// old page is null, so the comparison is null and the mark stays.
test.each([
  ['an earlier page takes back what the last one has marked', 200, 30, null],
  ['so does a page that is taken out', 200, null, null],
  ['a mark that was set without a page stays when one is added', null, 30, 1],
])('%s', async (_, was, page_no, finished) => {
  await insertBooks({ id: 'novel', pages: 200 });
  const id = await addReadingLog('novel', 'mia', 5, null, null, { page_no: was, finished: true });
  await updateReadingLog(id, { page_no });
  expect(await rowsOf('reading_logs')).toMatchObject([{ page_no, finished }]);
});

test('pages of the log follow each other without gap or repetition', async () => {
  const log = { book_id: 'bear', read_at: '2024-05-01 20:00:00' };
  // 'a' to 'd' tie on `read_at`. For Mia, 'd' drops out as Tom's, 'f' for its unknown book and 'g'
  // as deleted, while 'c' without a child is listed.
  await insert(
    'reading_logs',
    { ...log, id: 'a', child_id: 'mia', mode: 'solo' },
    { ...log, id: 'b', child_id: 'mia', note: 'coread' },
    { ...log, id: 'c', child_id: null, mode: 'together' },
    { ...log, id: 'd', child_id: 'tom' },
    { ...log, id: 'e', child_id: 'mia', read_at: '2024-05-02 20:00:00' },
    { ...log, id: 'f', child_id: 'mia', book_id: 'unknown' },
    { ...log, id: 'g', child_id: 'mia', deleted: 1 },
  );
  const page = async (options: Parameters<typeof listLogsPage>[1]) =>
    (await listLogsPage('mia', options)).map((shown) => shown.id).join('');

  expect(await page({})).toBe('ecba');
  expect(await page({ limit: 2 })).toBe('ec');
  // The cursor compares time and id together; by time alone, 'b' and 'a' would be skipped.
  expect(await page({ before: { read_at: log.read_at, id: 'c' } })).toBe('ba');
  // 'b' has no mode and counts as together through its note; 'e' has neither and counts for no
  // mode.
  expect(await page({ mode: 'together' })).toBe('cb');
  expect(await page({ mode: 'solo' })).toBe('a');
  expect(await countLogsByMode('mia')).toEqual({ together: 2, solo: 1 });
  expect(await listLogsPage(null, { limit: 1 })).toMatchObject([
    { title: 'bear', child_name: 'Mia', book_kind: 'single' },
  ]);
});

test('months and ranges end with the last second of their last day', async () => {
  const log = { book_id: 'bear', child_id: 'mia' };
  await insert(
    'reading_logs',
    { ...log, id: 'a', read_at: '2024-01-31 23:59:59', duration_min: 10 },
    { ...log, id: 'b', read_at: '2024-02-01 00:00:00' },
    { ...log, id: 'c', read_at: '2024-01-10 10:00:00', child_id: null },
  );
  // The bounds are compared as text: '2024-01-31 23:59:59' sorts before '2024-01-32', and
  // '2024-02-01 00:00:00' after it.
  expect(await countLogsInMonth('mia', '2024-01')).toBe(1);
  // Without a child everybody's logs count, so 'c' joins 'a'.
  expect(await countLogsInMonth(null, '2024-01')).toBe(2);
  expect(await countLogsInRange('mia', '2024-01-31', '2024-01-31')).toEqual({
    times: 1,
    books: 1,
    minutes: 10,
  });
});

test('the newest reaction speaks until it is taken back', async () => {
  const log = { book_id: 'bear', child_id: 'mia', read_at: '2024-05-01 20:00:00' };
  await insert(
    'reading_logs',
    { ...log, id: 'a', reaction: 'loved', reason_tags: '{damaged', user_id: 'kid' },
    { ...log, id: 'b', user_id: 'ann' },
  );
  // Both logs have the same time, so 'b' speaks as the later row. Its blank reason is stored as
  // null.
  await saveReadingFeedback('b', { reaction: 'neutral', reason_tags: ['art'], reason_text: ' ' });
  expect(await getMyReaction('bear', 'mia')).toMatchObject({
    reaction: 'neutral',
    reason_tags: ['art'],
    reason_text: null,
  });
  await saveReadingFeedback('b', { reaction: null, reason_tags: [] });
  // Without a reaction 'b' leaves the list, and the damaged tags of 'a' read as an empty list.
  expect(await listReactionLogs('bear', null)).toMatchObject([{ id: 'a', reason_tags: [] }]);
  expect(await rowsOf('reading_logs', `id = 'b'`)).toMatchObject([{ reason_tags: null }]);

  // This search ignores reactions, so 'b' is the latest again.
  expect(await getLatestLogIdBy('bear', null)).toBe('b');
  expect(await getLatestLogIdBy('bear', 'mia', { userId: 'kid' })).toBe('a');
  expect(await getLatestLogIdBy('bear', null, { notUserIds: ['ann'] })).toBe('a');
});
