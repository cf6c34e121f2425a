/*
 * Checks how a month's readings become a report, and how the news of that report reaches a family.
 * Most tests build logs with `read`, hand them straight to `computeMonthReport` and need no
 * database. The last group does: it fills the local tables before each test, runs the announcement
 * functions and looks at what was told. The dates are fixed, since many expected numbers rest on
 * the weekdays of April and May 2024.
 */
import { setToken } from '@/api/token';
import { addDays, diffDays, weekdayMon0 } from '@/lib/day';
import { moveScopeEpoch } from '@/lib/scope';
import { type EarnedBadge } from '@/milestones/badge';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { resetLocalData } from '@/store/db';
import { kvDel, kvSet } from '@/store/kv';
import { type ShelfBook } from '@/store/shelf-books';
import { setCurrentUiLang, strings } from '@/strings';

import { insert, insertBooks } from '../../../tests/support/rows';
import { told } from '../../../tests/support/told';
import {
  announceMonthReport,
  childWithReport,
  loadReportEntry,
  markReportSeen,
} from './announcement';
import { type AdjustmentOf } from './adjustments';
import { findingText } from './finding-text';
import { type MonthFinding } from './findings';
import { shiftMonth } from './months';
import { stillOffered } from './apply-changes';
import { computeMonthReport } from './report';
import { type MonthReportInput } from './report-input';

const INPUT: MonthReportInput = {
  child: null,
  logs: [],
  shelf: [],
  shelfScores: new Map(),
  knownBefore: new Set(),
  members: [],
  weekTarget: 7,
  dayMinutes: null,
  earned: [],
};

/**
 * Never reset, so ids stay unique over all tests, even for one book read twice on the same day.
 */
let counted = 0;
/**
 * A date alone has 10 characters and gets 19:00 as its time. `more` is spread last and so wins
 * over the defaults.
 */
const read = (book: string, at: string, more: Partial<AnalyticsLog> = {}) =>
  ({
    id: `log${(counted += 1)}`,
    book_id: book,
    read_at: at.length > 10 ? at : `${at} 19:00:00`,
    title: book,
    cover_url: null,
    kind: 'single',
    duration_min: null,
    reaction: null,
    abilities: null,
    genres: null,
    language: null,
    ...more,
  }) as AnalyticsLog;

const day = (date: number, month = '2024-04') => `${month}-${String(date).padStart(2, '0')}`;

test('a month needs four readings, and ten days for more than its books', () => {
  const [first, second, last] = [1, 2, 31].map((date) => day(date, '2024-05'));
  // Three readings in May, one short of the four that `hasReport` asks for.
  const few = [read('a', first!), read('a', first!), read('b', second!)];
  expect(computeMonthReport({ ...INPUT, logs: few }, '2024-05')).toBeNull();
  const shelf = ['a', 'c'].map((id) => ({ id, title: id, kind: 'single' }) as ShelfBook);
  // The April reading comes first, as logs run from oldest to newest. It takes `b` out of May's
  // first reads and isn't among May's 4 logs.
  const logs = [read('b', day(30)), ...few, read('c', last!, { reaction: 'not_interested' })];
  const report = computeMonthReport({ ...INPUT, logs, shelf }, '2024-05')!;
  expect(report).toMatchObject({ low: true, moreDays: null, findings: [] });
  expect(report).toMatchObject({ days: 3, logs: 4, books: 3 });
  expect(report.calendar).toEqual([2, 1, ...Array(28).fill(0), 1]);
  expect(report.freshBooks.map(({ book_id }) => book_id)).toEqual(['a', 'c']);
  expect(report.booksRead.map(({ book_id, count }) => [book_id, count])).toEqual([
    ['a', 2],
    ['c', 1],
    ['b', 1],
  ]);
  expect(report.adjustments).toMatchObject([{ id: 'top', books: [{ book_id: 'a' }] }]);
});

test('of each kind the most telling finding is told', () => {
  const before = Array.from({ length: 10 }, (_, at) =>
    read('a', `${day(at + 1, '2024-03')} 20:30:00`, { duration_min: 10 }),
  );
  // Twenty days after ten make `moreDays` 10. Five books take turns, four readings each; `b0` is
  // the neutral one, which leaves 4 loved of 5.
  const now = Array.from({ length: 20 }, (_, at) =>
    read(`b${at % 5}`, `${day(at + 1)} 19:00:00`, {
      duration_min: 20,
      genres: ['humor', 'school', 'science'],
      reaction: at % 5 === 0 ? 'neutral' : 'loved',
      language: 'en',
    }),
  );
  const earned = [day(9, '2024-03'), day(9)].map((date) => ({ key: 'set', date }) as EarnedBadge);
  const report = computeMonthReport({ ...INPUT, logs: [...before, ...now], earned }, '2024-04')!;
  expect(report).toMatchObject({ moreDays: 10, badges: [{ date: day(9) }] });
  // The list must have exactly these three. All three genres cover the same five books, yet one is
  // told, and the rise from 10 to 20 minutes isn't told at all.
  expect(report.findings).toMatchObject([
    // All readings were in the evening, while in the month before all were at bedtime.
    { kind: 'slot', top: 'evening', habit: true, prev: { n: 0, total: 10 } },
    { kind: 'english', en: 5, prev: { en: 0 } },
    { kind: 'genre', key: 'humor', books: 5, loved: 4, restIsThin: false },
  ]);
});

/** A reading on each of the month's first days. */
const daily = (count: number, month: string, more: (at: number) => Partial<AnalyticsLog>) =>
  Array.from({ length: count }, (_, at) => {
    const { book_id = 'a', ...about } = more(at);
    return read(book_id, day(at + 1, month), about);
  });
/**
 * Even places are Mum's: 11 readings give her 6 and Dad 5, and the 2 of March give one each.
 */
const byEither = (at: number) => ({ user_name: at % 2 ? 'Dad' : 'Mum' });
/**
 * The same places give the same ids in both months, so after 5 books in March, 15 in April are 5
 * rereads and 10 new.
 */
const newBook = (at: number) => ({ book_id: `b${at}` });

// Each row has a name, April's number of readings with their details, March's number, and the
// finding. For the duration, 7 readings of 10 minutes and 5 of 24 make 190 over 12; weeks without
// a reading are null. For the ages, five books from 2 to 6 and five from 4 to 8 average to 3 and
// 7.
test.each<[string, [number, (at: number) => Partial<AnalyticsLog>], number, object]>([
  [
    'how long somebody has read',
    [12, (at) => ({ duration_min: at < 7 ? 10 : 24 })],
    5,
    { kind: 'duration', avg: 190 / 12, weekly: [10, 24, null, null], prev: 10 },
  ],
  [
    'how many books were new',
    [15, newBook],
    5,
    { kind: 'fresh', fresh: 10, reread: 5, prev: { fresh: 5, reread: 0 } },
  ],
  [
    'who has read',
    [11, byEither],
    2,
    {
      kind: 'readers',
      rows: [
        { label: 'Mum', count: 6, prev: 1 },
        { label: 'Dad', count: 5, prev: 1 },
      ],
    },
  ],
  [
    'for which ages',
    [10, (at) => ({ ...newBook(at), listen_age: { min: at < 5 ? 2 : 4, max: at < 5 ? 6 : 8 } })],
    5,
    { kind: 'age', min: 3, max: 7, prev: { min: 2, max: 6 } },
  ],
])('a month tells %s, beside the one before', (_, [count, more], before, finding) => {
  const logs = [...daily(before, '2024-03', more), ...daily(count, '2024-04', more)];
  const { findings } = computeMonthReport({ ...INPUT, logs }, '2024-04')!;
  expect(findings).toContainEqual(expect.objectContaining(finding));
});

const FRESH = { kind: 'fresh', reread: 3, prev: { fresh: 4, reread: 1 } };

// Against 4 first reads in the month before, 8 and 11 are told as twice as many; 7 falls short of
// that, and 12, already three times as many, goes back to the plain count.
test.each([
  [{ ...FRESH, fresh: 7 }, '7 first reads, 3 rereads'],
  [{ ...FRESH, fresh: 8 }, 'Twice as many first reads as Mar'],
  [{ ...FRESH, fresh: 11 }, 'Twice as many first reads as Mar'],
  [{ ...FRESH, fresh: 12 }, '12 first reads, 3 rereads'],
  [{ kind: 'english', en: 3, prev: { en: 2 } }, 'English books went from 2 to 3'],
  [{ kind: 'english', en: 3, prev: { en: 3 } }, '3 English books'],
])('%j is told as “%s”', (finding, title) => {
  expect(findingText(finding as MonthFinding, strings('en'), 3).title).toBe(title);
});

// Rows hold the goal, the readings in each week, their minutes, and the expected average,
// suggestion and weeks that reach it. 14 readings in 4 weeks average 3.5, and three of the weeks
// have the suggested 3. In the last row the empty first week comes before any reading, so it isn't
// a miss.
test.each([
  ['readings a week', { weekTarget: 7 }, [3, 4, 5, 2], null, [3.5, 3, 3]],
  ['minutes a day', { dayMinutes: 20 }, [7, 7, 7, 7], [10, 12, 8, 10], [10, 10, 3]],
  ['a goal of one', { weekTarget: 1 }, [0, 0, 4, 0], null, null],
  ['nothing was missed before the first reading ever', {}, [0, 5, 7, 7], null, null],
])('a nearer goal: %s', (_, goal, weeks, minutes, expected) => {
  // April 2024 begins on a Monday: four whole weeks, and two days that don't count.
  const logs = weeks.flatMap((count, week) =>
    Array.from({ length: count }, (__, at) =>
      read(`b${at}`, day(7 * week + at + 1), { duration_min: minutes?.[week] ?? null }),
    ),
  );
  const report = computeMonthReport({ ...INPUT, ...goal, logs }, '2024-04')!;
  const found = report.adjustments.find(({ id }) => id === 'goal') as
    AdjustmentOf<'goal'> | undefined;
  expect(found ? [found.avg, found.suggest, found.hitWeeks] : null).toEqual(expected);
});

/** Readings on these weekdays, Monday first, from the first day up to the last. */
const weekly = (from: string, to: string, ...weekdays: number[]) =>
  Array.from({ length: diffDays(from, to) + 1 }, (_, at) => addDays(from, at))
    .filter((date) => weekdays.includes(weekdayMon0(date)))
    .map((date) => read('a', date));
const DAILY = [0, 1, 2, 3, 4, 5, 6];

test('Saturdays and Sundays are told apart from the other days', () => {
  // Daily readings give each day one; the weekend list is added twice, so Saturdays and Sundays
  // have 1 + 2 = 3.
  const [daily, weekends] = [DAILY, [5, 6]].map((of) => weekly('2024-04-01', '2024-04-30', ...of));
  const logs = [...daily!, ...weekends!, ...weekends!];
  const { findings } = computeMonthReport({ ...INPUT, logs }, '2024-04')!;
  expect(findings).toMatchObject([{ kind: 'weekend', weekday: 1, weekend: 3, weekendMore: true }]);
});

// May 2024 begins on a Wednesday and ends on a Friday. A family that reads from Monday to
// Wednesday has just one reading in May's part of the first week, which mustn't look like a missed
// goal of 3. In the last row, three weekdays a week after the pause give the suggestion of 3.
test.each([
  [
    'who keeps to it, in a month whose edges cut two weeks',
    3,
    weekly('2024-01-01', '2024-05-31', 0, 1, 2),
    null,
  ],
  ['who all but keeps to it', 7, weekly('2024-01-01', '2024-05-31', 0, 1, 2, 3, 4, 5), null],
  [
    'who reads every evening after a pause',
    7,
    [...weekly('2023-11-01', '2023-12-01', 0), ...weekly('2024-05-15', '2024-05-31', ...DAILY)],
    null,
  ],
  [
    'who pauses since the middle of the month',
    7,
    weekly('2024-05-01', '2024-05-17', ...DAILY),
    null,
  ],
  [
    'who reads half as much since a pause',
    7,
    [read('a', '2024-04-02'), ...weekly('2024-05-05', '2024-05-31', 0, 2, 4)],
    3,
  ],
])('a nearer goal for a family %s', (_, weekTarget, logs, suggest) => {
  const report = computeMonthReport({ ...INPUT, weekTarget, logs }, '2024-05')!;
  expect(report.low).toBe(false);
  expect(report.adjustments.find(({ id }) => id === 'goal')).toEqual(
    suggest === null ? undefined : expect.objectContaining({ suggest }),
  );
});

test('books by the same author are offered until they are picked, but none for grown-ups', () => {
  const logs = Array.from({ length: 10 }, (_, at) => read('a', day(at + 1), { author: ' Ann ' }));
  // A novel takes more evenings, but is read only once.
  logs.push(...Array.from({ length: 12 }, (_, at) => read('n', day(at + 11), { page_no: 9 })));
  const shelf = [
    { id: 'b', title: 'b', kind: 'single', author: 'Ann', audience: 'adult' },
    { id: 'c', title: 'c', kind: 'single', author: 'Ann ' },
  ] as ShelfBook[];
  const { adjustments } = computeMonthReport({ ...INPUT, logs, shelf }, '2024-04')!;
  const author = adjustments.find(({ id }) => id === 'author');
  expect(author).toMatchObject({ author: 'Ann', times: 10, books: [{ book_id: 'c' }] });
  // Picking a book that wasn't offered changes nothing; picking the only offered one takes the
  // whole suggestion away.
  expect(stillOffered([author!], [{ book_id: 'b' }])).toEqual([author]);
  expect(stillOffered([author!], [{ book_id: 'c' }])).toEqual([]);
});

test('months go over the year’s end', () => {
  expect([shiftMonth('2024-01', -1), shiftMonth('2023-12', 1), shiftMonth('2024-03', -27)]).toEqual(
    ['2023-12', '2024-01', '2021-12'],
  );
});

describe('the news of a report', () => {
  beforeEach(async () => {
    await resetLocalData();
    // The key holds the user, family and month used below. Were it left over from an earlier test,
    // the report would count as told.
    await kvDel('month_report_notified_mum_home_2023-12');
    await setToken('secret');
    await kvSet('user_id', 'mum');
    await kvSet('active_family_id', 'home');
    setCurrentUiLang('en');
    await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
    await insertBooks({ id: 'moon' });
    await told();
  });
  // The readings start on 10 December, and one digit is put behind the 1, so `count` can be at
  // most 10. Four are enough for a report.
  const log = (child: string, count: number) =>
    insert(
      'reading_logs',
      ...Array.from({ length: count }, (_, at) => ({
        id: `${child}${at}`,
        book_id: 'moon',
        child_id: child,
        read_at: `2023-12-1${at} 19:00:00`,
      })),
    );

  test('comes once, when there is a report, within a week', async () => {
    await announceMonthReport('2024-01-02');
    expect(await told()).toEqual([]);
    await log('mia', 4);
    await log('ben', 5);
    // The 8th is past the seven days in which a report is news. Neither this call nor the one
    // without readings may use up the single message.
    await announceMonthReport('2024-01-08');
    expect(await told()).toEqual([]);
    await Promise.all([announceMonthReport('2024-01-03'), announceMonthReport('2024-01-03')]);
    expect(await told()).toEqual([
      ['December report is ready', 'Mia & Ben', '/month-report/2023-12'],
    ]);
  });

  test('leads to the chosen child’s report, or to a sibling’s where there is none', async () => {
    await log('ben', 4);
    expect(await childWithReport('2023-12')).toBe('ben');
    await log('mia', 4);
    expect(await childWithReport('2023-12')).toBe('mia');
    expect(await childWithReport('2023-11')).toBe('mia');
  });

  test('stays away from a family that was entered meanwhile', async () => {
    await log('mia', 4);
    // Not awaited here, so that the epoch moves while the announcement is under way. It may reject
    // then, which is fine as long as nothing is told.
    const running = announceMonthReport('2024-01-03');
    moveScopeEpoch();
    await running.catch(() => undefined);
    expect(await told()).toEqual([]);
  });

  test('each child’s report is new until it is opened', async () => {
    await log('mia', 4);
    await log('ben', 4);
    await markReportSeen('mia', '2023-12');
    // The 7th is the last day on which the entry is shown; on the 8th even Ben's unopened report
    // is gone.
    const entry = await loadReportEntry('2024-01-07');
    expect(entry?.rows.map(({ child, days }) => [child.name, days])).toEqual([['Ben', 4]]);
    expect(await loadReportEntry('2024-01-08')).toBeNull();
  });
});
