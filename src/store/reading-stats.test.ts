/*
 * Checks the reading figures against rows in a local database that is emptied before each test,
 * with the clock held at noon on one fixed day. Most tests place logs by their distance in days
 * from that day and compare the query results with counts and dates worked out by hand. Some send
 * one history through both `getReadingNow` and `getFinishedBookStats`, which have to agree on
 * where a reading began. The last table passes its logs straight to `readingOf`, so its cases can
 * vary the page count without touching the database.
 */
import { addDays } from '@/lib/day';

import { resetLocalData } from './db';
import { getReadingNow, readingOf } from './reading-now';
import {
  getFinishedBookStats,
  getLastWeekLogCount,
  getReadStatsFor,
  getStats,
  getStreakDays,
  getTotals,
  getVolumeReadState,
  getWeekBars,
} from './reading-stats';
import { setClock } from '../../tests/support/clock';
import { insert, insertBooks } from '../../tests/support/rows';

/**
 * The weekday matters: this week's Monday is 2024-06-03, so today fills the third bar, and a log
 * from three days ago belongs to last week's Sunday.
 */
const TODAY = '2024-06-05'; // a Wednesday

beforeEach(async () => {
  await resetLocalData();
  await insertBooks({ id: 'bear', pages: 100 }, { id: 'moon' });
  // Noon is earlier than the 20:00 of the default logs, so a log of today lies after the present
  // moment and must still count as today's.
  setClock(`${TODAY}T12:00`);
});
afterEach(() => jest.useRealTimers());

/**
 * Not reset between tests, so ids stay distinct however many logs a test writes.
 */
let made = 0;
/**
 * A negative `daysAgo` puts the log in the future. `more` is spread last and so replaces the
 * defaults; `child_id: null` makes a log of no particular child.
 */
const read = (daysAgo: number, more: Record<string, string | number | null> = {}) =>
  insert('reading_logs', {
    id: `log${made++}`,
    book_id: 'bear',
    child_id: 'mia',
    read_at: `${addDays(TODAY, -daysAgo)} 20:00:00`,
    ...more,
  });

// The gap three days ago stops the first streak at 3. A streak counts only if its newest day is
// today or yesterday, so both [2, 3] and a log from tomorrow give 0. The 402 days stop at the
// query's limit of 400.
test.each<[string, number[], number]>([
  ['up to today', [0, 1, 2, 4], 3],
  ['up to yesterday', [1, 2, 3, 4], 4],
  ['that ended', [2, 3], 0],
  ['with a log from tomorrow', [-1, 0, 1], 0],
  ['of nothing', [], 0],
  ['longer than is counted', Array.from({ length: 402 }, (_, day) => day), 400],
])('a streak %s', async (_, days, streak) => {
  for (const day of days) await read(day);
  expect(await getStreakDays('mia')).toBe(streak);
});

// For mia, the log of two days ago was written down two days late and is left out, so her streak
// is today and yesterday. Without a child, the log that belongs to nobody fills that day, and the
// streak reaches back to the fourth.
test('a day that was written down late does not mend a streak', async () => {
  await read(0);
  await read(1, { logged_at: `${TODAY} 08:00:00` });
  await read(2, { logged_at: `${TODAY} 08:00:00` });
  await read(3);
  await read(2, { child_id: null });
  expect(await getStreakDays('mia')).toBe(2);
  expect(await getStreakDays()).toBe(4);
});

test('this week in bars, the last one and the last seven days', async () => {
  await read(0, { duration_min: 10 });
  await read(0);
  await read(1);
  await read(3);
  await read(7);
  // One log falls on this Friday and one in next week; neither may show up in the bars.
  for (const ahead of [2, 6]) await read(-ahead);
  const empty = { count: 0, minutes: null };
  expect(await getWeekBars('mia')).toEqual([
    empty,
    { count: 1, minutes: null },
    { count: 2, minutes: 10 },
    ...Array(4).fill(empty),
  ]);
  expect(await getLastWeekLogCount('mia')).toBe(2);
  // The log from seven days ago was at 20:00, after the noon at which the seven days begin, so it
  // is included.
  expect(await getStats('mia')).toEqual({ total_logs: 7, books_read: 1, last7days: 7 });
  expect(await getTotals('tom')).toEqual({ count: 0, minutes: 0 });
});

test('a volume shows where its latest log left it', async () => {
  await read(5, { page_no: 40, finished: 1 });
  await read(1, { page_no: 12 });
  // `moon` has no logs and therefore gets no entry at all, rather than one with a count of 0.
  const state = await getVolumeReadState(['bear', 'moon']);
  expect([...state]).toEqual([
    ['bear', { count: 2, last: '2024-06-04 20:00:00', page: 12, finished: false }],
  ]);
});

test('a set was read as often as its volumes and itself', async () => {
  await insertBooks({ id: 'box', kind: 'set' }, { id: 'v1', kind: 'volume', parent_id: 'box' });
  // The set's count is its own log plus two of `v1`, while `v1` keeps its 2. `bear` isn't asked
  // for.
  for (const book_id of ['v1', 'v1', 'box', 'bear']) await read(1, { book_id });
  const reads = await getReadStatsFor(['box', 'v1', 'moon']);
  expect([...reads].map(([id, { count }]) => [id, count])).toEqual([
    ['box', 3],
    ['v1', 2],
  ]);
});

test('books being read, whoever they were logged for', async () => {
  await read(10, { page_no: 10 });
  await read(5, { page_no: 30, child_id: null, mode: 'solo' });
  await read(0, { page_no: 50, child_id: 'tom' });
  await read(0, { page_no: 50 });
  await read(3, { book_id: 'moon', finished: 1 });
  // A log from the future, written by a phone whose clock was wrong.
  await read(-4, { page_no: 90 });
  // Tom's log is left out, but the one without a child counts and supplies the mode, as later logs
  // have none. Pages 10 to 50 in ten days make 4 a day, and the 50 pages left take 12.5 days,
  // rounded up to 13.
  expect(await getReadingNow('mia')).toEqual({
    reading: [
      {
        book_id: 'bear',
        title: 'bear',
        cover_url: null,
        kind: 'single',
        pages: 100,
        page_no: 50,
        mode: 'solo',
        last_read: '2024-06-05 20:00:00',
        days_left: 13,
      },
    ],
    last_finished: { book_id: 'moon', title: 'moon', days: 1 },
    days_this_week: 1,
  });
  expect(await getFinishedBookStats('bear', 'mia')).toEqual({
    started_at: '2024-05-26 20:00:00',
    finished_at: null,
    finished_this_year: 1,
  });
});

test('a half-read book that went back is read on only if it was read again since', async () => {
  const reading = async () => (await getReadingNow('mia')).reading.map(({ page_no }) => page_no);
  await read(5, { page_no: 30 });
  const back = { deleted: 1, away_reason: 'returned', away_at: `${addDays(TODAY, -3)} 10:00:00` };
  await insert('family_books', { id: 'bear', book_id: 'bear', ...back });
  // Tom's reading after the return doesn't bring the book back into mia's list.
  await read(1, { page_no: 60, child_id: 'tom' });
  expect(await reading()).toEqual([]);
  // This log has no page, yet it is later than `away_at`, which is enough to bring the book back.
  // The page shown is still 30, from the last log that noted one.
  await read(1);
  expect(await reading()).toEqual([30]);
});

// The count runs from the start of the year to the moment `bear` was finished: `moon` and `bear`
// count, `fox` came a day later, and `old` was finished in 2023.
test('the second book that was finished this year stays the second', async () => {
  await read(300, { book_id: 'old', finished: 1 });
  for (const [at, book_id] of ['moon', 'bear', 'fox'].entries()) {
    await read(3 - at, { book_id, finished: 1 });
  }
  expect(await getFinishedBookStats('bear', 'mia')).toMatchObject({ finished_this_year: 2 });
});

const ALONE = { mode: 'solo', finished: 1 };
const ALOUD = { mode: 'together' };
const END = { ...ALOUD, finished: 1 };

// Keys are days ago, and the last number is the day the reading should begin. Unmarked logs 30
// days apart stay in one reading, but a gap of over 45 days after a log with neither page nor solo
// mode cuts off what came before. A shared log with a page counts as a beginning even if the child
// finished alone.
test.each<[string, Record<number, NonNullable<Parameters<typeof read>[1]>>, number]>([
  ['read aloud for three weeks', { 21: ALOUD, 9: ALOUD, 1: END }, 21],
  ['read alone, long after it was read aloud', { 370: ALOUD, 4: { mode: 'solo' }, 1: ALONE }, 4],
  ['read alone, long after it was scanned', { 400: {}, 370: {}, 4: { mode: 'solo' }, 1: ALONE }, 4],
  ['ticked off on the way, and finished alone', { 60: {}, 30: {}, 1: ALONE }, 60],
  ['read aloud to its end, long after it was read aloud', { 370: ALOUD, 4: ALOUD, 1: END }, 4],
  ['begun together, page by page', { 9: { ...ALOUD, page_no: 20 }, 1: ALONE }, 9],
  ['read a second time', { 370: {}, 300: ALONE, 5: { mode: 'solo' }, 1: ALONE }, 5],
  ['finished, and begun again since', { 8: {}, 5: ALONE, 1: {} }, 8],
])('a book %s', async (_, logs, begun) => {
  // Number-like keys come out in ascending order, so the newest log is inserted first; the result
  // must rest on `read_at`, not on the order of insertion.
  for (const [daysAgo, log] of Object.entries(logs)) await read(Number(daysAgo), log);
  const { started_at } = await getFinishedBookStats('bear', 'mia');
  expect(started_at).toBe(`${addDays(TODAY, -begun)} 20:00:00`);
});

// Three days ago up to today makes 4 days, both ends included. A reading that stopped at page 9
// was never completed, so it is continued, and the count is 161 + 1 = 162.
test.each<[string, Record<number, NonNullable<Parameters<typeof read>[1]>>, number]>([
  ['finished half a year ago', { 161: { page_no: 100, finished: 1 } }, 4],
  ['read to its last page then', { 161: { page_no: 100 } }, 4],
  ['only begun then', { 161: { page_no: 9 } }, 162],
])('a book that was %s and is read through now took its own days', async (_, then, days) => {
  // Page 100 yesterday and the finish mark today must count as one reading, not as two.
  const logs = { ...then, 3: { page_no: 30 }, 1: { page_no: 100 }, 0: { finished: 1 } };
  for (const [daysAgo, log] of Object.entries(logs)) await read(Number(daysAgo), log);
  expect((await getReadingNow('mia')).last_finished).toMatchObject({ days });
  const { started_at } = await getFinishedBookStats('bear', 'mia');
  expect(started_at).toBe(`${addDays(TODAY, 1 - days)} 20:00:00`);
});

// The story read aloud 60 days ago has no page or finish mark, so `getReadingNow` doesn't load it.
// `getFinishedBookStats` does, and drops it for the long pause that follows.
test('a book that child and parent both call finished on one evening took all its days', async () => {
  await read(161, { finished: 1 });
  await read(60, ALOUD);
  await read(3, { page_no: 30 });
  for (const mode of ['solo', 'together']) await read(0, { finished: 1, mode });
  expect((await getReadingNow('mia')).last_finished).toMatchObject({ days: 4 });
  const { started_at } = await getFinishedBookStats('bear', 'mia');
  expect(started_at).toBe(`${addDays(TODAY, -3)} 20:00:00`);
});

test.each([
  // Forty pages today and the last twenty tomorrow.
  [161, 1],
  // The last two weeks include the end of the earlier reading, so they tell no pace for this one.
  [6, null],
])('a book finished %i days ago and begun again has %s days left', async (daysAgo, left) => {
  await read(daysAgo + 1, { page_no: 10 });
  await read(daysAgo, { finished: 1 });
  await read(1, { page_no: 40 });
  // In the first case the only recent page log is yesterday's, so the pace is 40 pages a day. The
  // 60 pages left take 2 days counted from yesterday, which leaves 1.
  expect((await getReadingNow('mia')).reading).toMatchObject([{ days_left: left }]);
});

// One log at page 20 three days ago makes 20 / 4 = 5 pages a day, and 180 / 5 = 36 days. With 80
// pages left at 20 a day, the answer is 4 if today was read, and 3 if the last log is yesterday's,
// as today is then one of the four. Day 45 is still within the limit.
test.each<[string, [day: string, page: number][], number, unknown]>([
  ['one page log', [['2024-06-02', 20]], 200, { page_no: 20, days_left: 36 }],
  [
    'twenty pages an evening, today included',
    [
      ['2024-06-04', 20],
      ['2024-06-05', 40],
    ],
    120,
    { days_left: 4 },
  ],
  [
    'twenty pages an evening, and today’s still to come',
    [
      ['2024-06-03', 20],
      ['2024-06-04', 40],
    ],
    120,
    { days_left: 3 },
  ],
  ['45 days ago', [['2024-04-21', 20]], 200, { page_no: 20 }],
  ['46 days ago', [['2024-04-20', 20]], 200, undefined],
  [
    'the last page',
    [
      ['2024-06-01', 20],
      ['2024-06-02', 200],
    ],
    200,
    undefined,
  ],
  [
    'begun again',
    [
      ['2024-06-01', 200],
      ['2024-06-02', 5],
    ],
    200,
    { page_no: 5, days_left: null },
  ],
  ['no page count', [['2024-06-02', 20]], 0, { pages: null, days_left: null }],
])('a book with %s', (_, logs, pages, expected) => {
  // The logs share one book, so the list holds one entry at most, and `book` is undefined when it
  // is empty.
  const [book] = readingOf(
    logs.map(([day, page_no]) => ({
      book_id: 'b',
      title: 'b',
      kind: null,
      pages,
      cover_url: null,
      mode: null,
      read_at: `${day} 20:00:00`,
      page_no,
      finished: null,
      gone: 0,
    })),
    `${TODAY} 12:00:00`,
  ).reading;
  if (expected) expect(book).toMatchObject(expected);
  else expect(book).toBeUndefined();
});
