/*
 * Checks computeMilestones from its input to the earned badges, the next steps and the reading
 * rhythm. Each test overrides a few fields of an empty input and computes the state for a fixed
 * day, so the results don't move with the calendar. Small builders make readings, runs of days and
 * plans, and short lookups pick the part of the state that a test is about.
 */
import { type AnalyticsLog } from '@/store/analytics-logs';

import { artKey, TIERS } from './badge';
import { badgeTone } from './badge-tones';
import { computeMilestones, type MilestoneInput, PENDING_LOG_ID } from './milestones';

/**
 * A Wednesday. The dates in the tests are chosen around it, so changing it changes many expected
 * values.
 */
const TODAY = '2025-03-12';

const NO_INPUT: MilestoneInput = {
  child: { id: 'mia', name: 'Mia', birthday: '2019-03-05' } as MilestoneInput['child'],
  logs: [],
  plans: [],
  setVolumes: new Map(),
  setRefs: new Map(),
  readBefore: null,
  shelfHasEnglish: false,
  members: [],
  lists: [],
};

/**
 * Gives each reading an id of its own across all tests.
 */
let counted = 0;

/** A reading of the book on that day, written down at once. */
function read(book: string, day: string, more: Partial<AnalyticsLog> = {}): AnalyticsLog {
  // A plain date means seven in the evening; a longer string already has its time. The fields in
  // more are spread last, so they can replace any default, such as the time of logging.
  const read_at = day.length > 10 ? day : `${day} 19:00:00`;
  return {
    id: `log${(counted += 1)}`,
    book_id: book,
    read_at,
    logged_at: read_at,
    kind: 'single',
    title: book,
    cover_url: null,
    parent_id: null,
    ...more,
  } as AnalyticsLog;
}

const days = (from: string, count: number) =>
  Array.from({ length: count }, (_, at) => {
    // Noon in UTC, with UTC steps, keeps the dates free of the phone's time zone. Months roll
    // over: two days from 2025-02-28 give 02-28 and 03-01.
    const day = new Date(`${from}T12:00:00Z`);
    day.setUTCDate(day.getUTCDate() + at);
    return day.toISOString().slice(0, 10);
  });

const state = (input: Partial<MilestoneInput>) =>
  computeMilestones({ ...NO_INPUT, ...input }, TODAY);
/**
 * Badges as id and date without the year, such as "count-10 03-01", in the order in which they
 * were earned.
 */
const ids = (input: Partial<MilestoneInput>) =>
  state(input).earned.map(({ id, date }) => `${id} ${date.slice(5)}`);
/**
 * Searches the tiered series without reread, which the state holds separately; an unknown key
 * throws.
 */
const next = (input: Partial<MilestoneInput>, key: string) =>
  state(input).series.find((series) => series.key === key)!.next;

test('a child that has not read yet sees where it begins', () => {
  const empty = state({});
  expect(empty).toMatchObject({ earned: [], firstDay: null, rhythm: { kind: 'streak', days: 0 } });
  // In the order count, books, streak, months, plan. Without any plan there is no next step for
  // plans; one unread plan is enough to show the first step.
  expect(empty.series.map((series) => series.next?.tier)).toEqual([10, 25, 7, 3, undefined]);
  expect(next({ plans: [plan('2025-03-10', 'a')] }, 'plan')).toMatchObject({ tier: 1, have: 0 });
});

test('each badge has its picture and its colour', () => {
  const { series, reread, once } = state({});
  const arts = [
    ...[...series, reread].flatMap(({ key }) => TIERS[key].map((tier) => artKey(key, tier))),
    ...once.map(({ key }) => key),
  ];
  // An art without a tone of its own gets the tone of an unknown key. Comparing the filtered list
  // with an empty one makes a failure name the arts concerned.
  expect(arts.filter((art) => badgeTone(art) === badgeTone('unknown'))).toEqual([]);
});

test('ten readings on one evening', () => {
  // Ten different books, a minute apart. The tenth earns its badge on the same day as the first
  // reading.
  const logs = Array.from({ length: 10 }, (_, at) => read(`b${at}`, `2025-03-01 19:0${at}:00`));
  expect(ids({ logs })).toEqual(['first 03-01', 'count-10 03-01']);
});

describe('a streak', () => {
  test('is broken by a day that was written down late, which counts for all else', () => {
    // The reading of 02-07 is logged two days later. It still counts towards the ten readings
    // reached on 02-10, but the streak starts afresh on 02-08: seven days by 02-14, and 23 by
    // 03-02.
    const logs = days('2025-02-01', 30).map((day, at) =>
      read('moon', day, at === 6 ? { logged_at: '2025-02-09 08:00:00' } : {}),
    );
    expect(ids({ logs })).toEqual(expect.arrayContaining(['count-10 02-10', 'streak-7 02-14']));
    expect(state({ logs }).longestStreak).toBe(23);
  });

  test('leaves the steps that an earlier one reached behind', () => {
    // The first run lasts 40 days, until 02-09, and the second has three so far. The next step is
    // therefore 60, not 7, with 57 days remaining.
    const logs = [...days('2025-01-01', 40), ...days('2025-03-10', 3)].map((day) =>
      read('moon', day),
    );
    expect(next({ logs }, 'streak')).toMatchObject({
      tier: 60,
      have: 3,
      remaining: 57,
      progress: 0,
    });
  });

  // Today is 03-12. A missing reading today doesn't end a streak yet, and one dated tomorrow
  // counts, but those of 03-14 and 06-01 are too far ahead and are ignored. After the long gap
  // since 03-01 two days count as a return, whereas a gap of a single day just starts a streak of
  // 1.
  test.each([
    ['goes on', days('2025-03-08', 5), { kind: 'streak', days: 5 }],
    ['goes on until a day is over', days('2025-03-09', 3), { kind: 'streak', days: 3 }],
    ['goes on where it is tomorrow', days('2025-03-12', 2), { kind: 'streak', days: 2 }],
    [
      'goes on beside a phone with a wrong clock',
      [...days('2025-03-11', 2), '2025-03-14', '2025-06-01'],
      { kind: 'streak', days: 2 },
    ],
    [
      'begins again after a gap, this week',
      ['2025-03-01', '2025-03-10', '2025-03-11'],
      { kind: 'back', week: 2, returning: true },
    ],
    ['begins again after one day', ['2025-03-09', '2025-03-11'], { kind: 'streak', days: 1 }],
    [
      'is over, but the week has begun',
      ['2025-03-10'],
      { kind: 'back', week: 1, returning: false },
    ],
    ['is long over', days('2025-02-01', 4), { kind: 'longest', days: 4 }],
  ])('%s', (_, read_on, rhythm) => {
    expect(state({ logs: read_on.map((day) => read('moon', day)) }).rhythm).toEqual(rhythm);
  });

  test('can be carried on by writing yesterday down', () => {
    const bridge = (...read_on: string[]) =>
      state({ logs: read_on.map((day) => read('moon', day)) }).canBridgeYesterday;
    // Reading on 03-10 alone leaves just yesterday open, so it can be bridged. In the second case
    // yesterday is already there; in the third 03-10 is missing too, so one entry wouldn't close
    // the gap.
    expect([
      bridge('2025-03-10'),
      bridge('2025-03-10', '2025-03-11'),
      bridge('2025-03-09'),
    ]).toEqual([true, false, false]);
  });
});

test('months in a row go on over new year, and end a month after the last reading', () => {
  // One reading in each of November, December and January is enough, on whichever day of the
  // month.
  const logs = ['2024-11-30', '2024-12-01', '2025-01-31'].map((day) => read('moon', day));
  expect(ids({ logs })).toContain('months-3 01-31');
  // February is over without a reading, so the run is back at 0, but the step of 3 stays reached
  // and 6 comes next.
  expect(next({ logs }, 'months')).toMatchObject({ tier: 6, have: 0 });
  // March has no reading yet, but it isn't over, so the months still count as in a row.
  logs.push(read('moon', '2025-02-01'));
  // The reading of 02-01 closes the gap: November to February makes four.
  expect(next({ logs }, 'months')).toMatchObject({ tier: 6, have: 4 });
});

/**
 * The second day has null for its books, so each plan also checks that a day without books is
 * accepted. The first test can use this constant although it is defined further down, because test
 * bodies run after the whole module has been evaluated.
 */
const plan = (made: string, ...books: string[]) =>
  ({
    id: made,
    created_at: made.length > 10 ? made : `${made} 08:00:00`,
    plan: { days: [{ books: books.map((book_id) => ({ book_id })) }, { books: null }] },
  }) as never;

test('a plan counts when all its books were read before the next one was made', () => {
  const logs = [
    read('a', '2025-02-02'),
    read('b', '2025-02-05'),
    read('c', '2025-02-10'),
    read('c', '2025-02-20'),
  ];
  // The first plan is complete on 02-05, and the last with the second reading of c on 02-20. The
  // second fails because a was read before it was made and not again before 02-15. The third has
  // no books and doesn't count, which leaves two.
  const plans = [
    plan('2025-02-01', '#a', 'b'),
    plan('2025-02-06', 'a', 'c'),
    plan('2025-02-15'),
    plan('2025-02-16', 'c'),
  ];
  expect(ids({ logs, plans })).toContain('plan-1 02-05');
  expect(next({ logs, plans }, 'plan')).toMatchObject({ tier: 5, have: 2 });
});

// The book is read at 19:00. A next plan made at 18:30 comes before that reading, so the first
// plan fails. In the last case the reading lies between the two plans, made at 08:00 and 19:30,
// but a plan replaced on its own day doesn't count.
test.each([
  ['once the last book was read', '2025-02-01', '2025-02-05 19:30:00', 1],
  ['before that', '2025-02-01', '2025-02-05 18:30:00', 0],
  ['on the day of the first', '2025-02-05', '2025-02-05 19:30:00', 0],
])('a plan whose next one is made %s', (_, made, nextMade, complete) => {
  const plans = [plan(made, 'a'), plan(nextMade, 'b')];
  const logs = [read('a', '2025-02-05 19:00:00')];
  expect(ids({ logs, plans }).filter((id) => id.startsWith('plan'))).toHaveLength(complete);
});

test('a beloved book earns badges of its own and shows the next one when it is near', () => {
  // Five readings of moon earn the badge; four of bear are 0.8 of the way to it.
  const logs = days('2025-02-01', 9).map((day, at) => read(at < 5 ? 'moon' : 'bear', day));
  const { reread } = state({ logs });
  expect(reread.earned.map(({ id }) => id)).toEqual(['reread-5:moon']);
  expect(reread.next).toMatchObject({ tier: 5, remaining: 1, progress: 0.8 });
  expect(reread.next!.book!.book_id).toBe('bear');
  // The last reading is one of bear, and this reaction stops the book from being suggested as the
  // next badge.
  logs.at(-1)!.reaction = 'not_interested';
  expect(state({ logs }).reread.next).toBeNull();
});

const once = (input: Partial<MilestoneInput>, key: string) =>
  state(input).once.find((one) => one.key === key)!;

test('a set is read with its last volume', () => {
  const setVolumes = new Map([
    ['owls', ['o1', 'o2']],
    ['foxes', ['f1', 'f2', 'f3']],
    ['single', ['s1']],
  ]);
  const setRefs = new Map([['owls', { title: 'Owls', cover_url: null }]]);
  // One reading a day from 03-01. The owls are complete on 03-04 with o1, as the order of the
  // volumes doesn't matter, and foxes stays at two of three. It has no entry in setRefs, so its
  // title comes from a reading. The set with a single volume is neither earned nor under way.
  const logs = ['o2', 'f1', 's1', 'o1', 'f3'].map((book, at) => read(book, `2025-03-0${at + 1}`));
  const set = once({ logs, setVolumes, setRefs }, 'set');
  expect(set.earned).toMatchObject([
    { id: 'set:owls', date: '2025-03-04', book: { title: 'Owls' } },
  ]);
  expect(set).toMatchObject({ showLocked: true, progress: { have: 2, need: 3 } });
  expect(set.going).toMatchObject([{ id: 'foxes', title: 'f1', have: 2, need: 3 }]);
});

test('a list is read with its last book, also when that is only about to be written down', () => {
  const books = ['a', 'b', 'box'].map((book_id) => ({ book_id, done: book_id !== 'box' }));
  const lists = [{ id: 'l', title: 'Bedtime', books }];
  const logs = [read('a', '2025-03-01'), read('b', '2025-03-03')];
  expect(once({ logs, lists }, 'list')).toMatchObject({
    earned: [],
    progress: { have: 2, need: 3 },
  });
  // The stored list still says that box isn't done. The pending reading is of a volume whose
  // parent is box, and that completes the list.
  const last = read('v1', TODAY, { id: PENDING_LOG_ID, kind: 'volume', parent_id: 'box' });
  expect(once({ logs: [...logs, last], lists }, 'list').earned).toMatchObject([
    { id: 'list:l', date: TODAY, count: 3, since: '2025-03-01' },
  ]);
});

test('one reading can be many firsts', () => {
  const members = ['Mum', 'Dad', 'Gran'].map((relation) => ({ id: relation, relation })) as never;
  const abilities = (...keys: string[]) =>
    Object.fromEntries(keys.map((key) => [key, 2])) as AnalyticsLog['abilities'];
  // The reading of 2019 is on the day of birth and earns no birthday badge. The last one adds both
  // the sixth ability and the third family member.
  const logs = [
    read('a', '2019-03-05', { user_id: 'Mum', abilities: abilities('art', 'social', 'health') }),
    read('b', '2024-03-05', { user_id: 'Dad', mode: 'solo', language: 'en' }),
    read('c', '2024-03-05', { user_id: 'Dad', abilities: abilities('language', 'science') }),
    read('d', '2025-03-05', { user_id: 'Gran', abilities: abilities('learning') }),
  ];
  // Book b was read by a sibling years before, so it is passed on; d was read at the very same
  // moment, so it isn't.
  const readBefore = new Map([
    ['b', { read_at: '2020-01-01 10:00:00', logged_at: null }],
    ['d', { read_at: '2025-03-05 19:00:00', logged_at: null }],
  ]);
  // Badges of one reading keep the order in which computeMilestones lists them, since sorting is
  // stable.
  expect(ids({ logs, members, readBefore })).toEqual([
    'first 03-05',
    'english 03-05',
    'solo 03-05',
    'birthday:2024 03-05',
    'relay:b 03-05',
    'six 03-05',
    'family 03-05',
    'birthday:2025 03-05',
  ]);
});

const MORNING_AFTER = '2025-03-06 08:00:00';

// The child hears the book on 03-05 at 19:00. An hour's lead on the same day counts if nothing
// says it was logged late, but not if it was entered the next morning. A reading of the evening
// before counts even when entered late.
test.each([
  ['both heard a minute ago', '2025-03-05 18:59:00', null, 0],
  ['the older child read an hour before', '2025-03-05 18:00:00', null, 1],
  ['was entered for the same evening later', '2025-03-05 18:00:00', MORNING_AFTER, 0],
  ['was entered for the evening before', '2025-03-04 23:00:00', MORNING_AFTER, 1],
])('of a book that %s, %s, %s', (_, read_at, logged_at, passedDown) => {
  const readBefore = new Map([['moon', { read_at, logged_at }]]);
  const logs = [read('moon', '2025-03-05 19:00:00')];
  expect(once({ logs, readBefore }, 'relay').earned).toHaveLength(passedDown);
});
