/*
 * Checks the insight figures against small invented sets of logs, books and plans, many of them
 * sized to sit just on either side of a limit. Builder functions supply a plain log, book or
 * input, and a test overrides the fields that matter to it. Days are counted back from one fixed
 * date that stands for today, except where a child's age depends on the real clock. Where a window
 * or a span is worked out, the logs run from oldest to newest, because that code takes the first
 * entry as the earliest reading.
 */
import { addDays, localDate } from '@/lib/day';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { type Child } from '@/store/children';
import { type PlanHistoryEntry } from '@/store/plans';
import { type ShelfBook } from '@/store/shelf-books';

import { type CompareMember, compareAvailable, handDownCards } from './compare';
import { abilityCard, langMix, mixCard } from './content';
import { analyticsUnlocked, readingSlots } from './days';
import { type AnalyticsInput, computeReport, unreadCountOf } from './report';
import { durationCard, planCard } from './rhythm';
import { ageCard } from './taste';
import { weekShareOf } from './week-share';

/**
 * A Friday, so the last week of a calendar that ends here still has two days to come.
 */
const END = '2024-05-31';
/**
 * Gives each log its own id. mixCard recognises a book's first reading by the id of the log, so
 * equal ids would make rereads look new.
 */
let counted = 0;

/**
 * A bare day gets an evening time, because midnight would mean that the time is unknown. The cast
 * lets fields such as listen_age stay undefined unless `more` sets them.
 */
function read(book: string, at: string, more: Partial<AnalyticsLog> = {}): AnalyticsLog {
  return {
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
  } as AnalyticsLog;
}

const each = (count: number, make: (at: number) => AnalyticsLog) =>
  Array.from({ length: count }, (_, at) => make(at));

const book = (id: string, more: Partial<ShelfBook> = {}) =>
  ({ id, title: id, kind: 'single', cover_url: null, listen_age: null, ...more }) as ShelfBook;

const inputOf = (logs: AnalyticsLog[], more: Partial<AnalyticsInput> = {}): AnalyticsInput => ({
  child: null,
  logs,
  shelf: [],
  shelfScores: new Map(),
  plans: [],
  members: [],
  readBefore: new Set(),
  knownBefore: new Set(),
  ...more,
});

test.each([
  ['29 readings over two months', 29, 60, false],
  ['30 readings, 20 days apart', 30, 20, false],
  ['30 readings, 21 days apart', 30, 21, true],
])('insights open: %s', (_, count, span, open) => {
  // Only the last log falls on END and the others share one earlier day, so the distance from
  // first to last is exactly `span`.
  const logs = each(count, (at) => read('a', addDays(END, at === count - 1 ? 0 : -span)));
  expect(analyticsUnlocked(logs)).toBe(open);
});

test('the calendar begins with the first reading, and of equal streaks the latest counts', () => {
  const days = [-10, -9, -8, -3, -2, -1];
  // Five logs on one day count as a single day read, but lift its heat level to the cap of 3.
  const logs = days.flatMap((day) => each(day === -1 ? 5 : 1, () => read('a', addDays(END, day))));
  const { calendar } = computeReport(inputOf(logs), 'd30', 'en', END)!.rhythm;
  // The range of 30 days is cut to start at the first reading on 21 May, which leaves 11 days up
  // to 31 May.
  expect([calendar.daysRead, calendar.daysTotal]).toEqual([6, 11]);
  expect(calendar.longest).toEqual({ days: 3, end: '2024-05-30' });
  // Days after the end of the window are null, unlike days without a reading, which have level 0.
  expect(calendar.weeks.at(-1)).toEqual([
    { date: '2024-05-27', level: 0 },
    { date: '2024-05-28', level: 1 },
    { date: '2024-05-29', level: 1 },
    { date: '2024-05-30', level: 3 },
    { date: '2024-05-31', level: 0 },
    null,
    null,
  ]);
  // The first reading is later than this end, so there is no window to report on.
  expect(computeReport(inputOf(logs), 'd30', 'en', '2024-05-01')).toBeNull();
});

test('books logged within half an hour of the one before are one reading', () => {
  // Each gap is measured from the log just before: 11:40 still belongs to the reading begun at
  // 10:50, as 11:15 lies between them. 12:10:01 is one second too late to join, and 00:00:00 is
  // skipped.
  const times = [
    '04:59:00',
    '05:30:00',
    '10:50:00',
    '11:15:00',
    '11:40:00',
    '12:10:01',
    '00:00:00',
  ];
  const logs = times.map((time) => read('a', `${END} ${time}`));
  expect(readingSlots(logs)).toEqual(['bedtime', 'morning', 'morning', 'afternoon']);
});

test('a plan holds until the next one, and today is not over yet', () => {
  const plan = (made: string, ids: string[]) =>
    ({
      created_at: `${made} 08:00:00`,
      plan: { days: ids.map((id) => ({ books: [{ book_id: id }] })) },
    }) as PlanHistoryEntry;
  // The first plan counts for the seven days before the second replaces it, so the `gone` entries
  // drop out. The second counts for seven of its eight days, as the eighth is today. That makes 14
  // planned; the reading of a fulfils `#a` and five more entries, so 6 are done.
  const plans = [
    plan(addDays(END, -14), ['#a', 'b', 'a', 'a', 'a', 'a', 'a', 'gone', 'gone']),
    plan(addDays(END, -7), ['a', 'a', 'a', 'a', 'a', 'a', 'a', 'a']),
  ];
  const logs = [read('a', addDays(END, -9)), read('b', addDays(END, -7))];
  const window = { start: addDays(END, -20), end: END, days: 21 };
  // Book b was read too late for the first plan, and book a wasn't read again for the second one.
  expect(planCard(plans, logs, window)).toEqual({ planned: 14, done: 6 });
  // An hour before the second plan is made, so the first plan still holds and b counts as its
  // seventh book done.
  const inTime = read('b', `${addDays(END, -7)} 07:00:00`);
  expect(planCard(plans, [...logs, inTime], window)).toEqual({ planned: 14, done: 7 });
  expect(planCard(plans, logs, { ...window, start: addDays(END, -13) })).toBeNull();
});

test.each([
  ['14 with minutes', 14, 7, null],
  ['15 over three weeks', 15, 1, null],
  ['15 over fifteen weeks', 15, 7, 12],
])('a trend needs weeks: %s', (_, count, apart, weeks) => {
  // The average needs no minimum that these cases miss, but the weekly trend does. Fifteen
  // readings a day apart touch just three weeks; a week apart they touch fifteen, of which 12 are
  // returned.
  const logs = each(count, (at) => read('a', addDays(END, -apart * at), { duration_min: 10 }));
  const card = durationCard(logs, END)!;
  expect([card.avg, card.weekly?.length ?? null]).toEqual([10, weeks]);
});

test('what comes short is made up for by unread books for children', () => {
  const scores = (health: number) => ({
    language: 3,
    social: 3,
    science: 3,
    art: 3,
    health,
    learning: 3,
  });
  // Each log scores 16 points, 1 of them for health. That share of 0.0625 is below half of an even
  // sixth, about 0.083, so health comes short.
  const logs = each(20, (at) => read(`b${at % 8}`, END, { abilities: scores(1) }));
  const shelf = [
    book('strong'),
    book('weak'),
    book('b1'),
    book('crime', { audience: 'adult' }),
    book('box', { kind: 'set' }),
  ];
  const shelfScores = new Map(shelf.map(({ id }) => [id, scores(id === 'weak' ? 1 : 3)]));
  const card = abilityCard(logs, shelf, shelfScores, new Set(['b1']))!;
  expect(card.gap).toMatchObject({ key: 'health', books: [{ book_id: 'strong' }], total: 1 });
  expect(card.rows.map(({ key }) => key)[0]).toBe('language');
  // The 19 logs left still cover eight books, so it is the number of logs that falls short.
  expect(abilityCard(logs.slice(1))).toBeNull();
});

test('books for six and up neither count for the abilities nor make up for one', () => {
  const even = { language: 3, social: 3, science: 3, art: 3, health: 0, learning: 3 };
  const ages = (min: number, max: number) => ({ listen_age: { min, max } });
  // The ages 5 to 8 count because the lower bound decides. The novel starts at 6 and is set apart
  // despite its scores, while the log without scores or age is merely unrated.
  const logs = [
    ...each(20, (at) => read(`b${at % 8}`, END, { abilities: even, ...ages(5, 8) })),
    read('novel', END, { abilities: { ...even, health: 3 }, ...ages(6, 10) }),
    read('unjudged', END),
  ];
  const shelf = [
    book('flaps', ages(0, 3)),
    book('teeth', ages(4, 8)),
    book('body atlas', ages(7, 11)),
    book('ageless'),
  ];
  const scores = new Map(shelf.map(({ id }) => [id, { ...even, health: 3 }]));
  // ageFit is given no date, so the birthday is counted from the real today instead of END.
  const child = { birthday: addDays(localDate(), -8 * 365) } as Child;
  const card = abilityCard(logs, shelf, scores, new Set(), child)!;
  expect(card).toMatchObject({ basisLogs: 20, naLogs: 1, unratedLogs: 1 });
  // The atlas suits an eight-year-old but starts above the age limit for abilities. A book without
  // an age is kept.
  expect(card.gap?.books.map(({ title }) => title)).toEqual(['teeth', 'ageless']);
});

// Two rows need at least 3 readings each: 3 in `more` are enough, 2 in English are not, and
// bilingual books don't help. A fifth named language moves into `more`.
test.each([
  [{ zh: 20, en: 5, es: 1 }, ['zh', 'en', 'es']],
  [{ zh: 20, other: 3 }, ['zh', 'more']],
  [{ zh: 20, en: 2, bilingual: 10 }, null],
  [
    { zh: 9, en: 8, fr: 7, de: 6, es: 5, wordless: 1 },
    ['zh', 'en', 'fr', 'de', 'more', 'wordless'],
  ],
])('languages %j', (counts, rows) => {
  const logs = Object.entries(counts).flatMap(([language, count]) =>
    each(count, () => read('a', END, { language: language as 'zh' })),
  );
  expect(langMix(logs)?.map(({ key }) => key) ?? null).toEqual(rows);
});

test('a book is new once in its life', () => {
  const old = read('b0', '2024-01-01');
  // Twelve logs over ten books repeat b0 and b1. The January log makes both readings of b0
  // rereads, and the second of b1 is the third.
  const logs = each(12, (at) => read(`b${at % 10}`, END));
  expect(mixCard(logs, [old, ...logs])?.fresh).toEqual({ fresh: 9, reread: 3 });
  // The family has read b1 before it used the app.
  expect(mixCard(logs, logs, new Set(['b1']))?.fresh).toEqual({ fresh: 9, reread: 3 });
});

test('half a year beside the suggested age still fits', () => {
  // Ages 3 to 5 are 36 to 60 months, so 30 and 66 are the last that fit.
  const ages = [29, 30, 66, 67, 40, 40, 40, 40, 40, 40];
  const logs = ages.map((age_months, at) =>
    read(`b${at}`, END, { age_months, listen_age: { min: 3, max: 5 } }),
  );
  const window = { start: END, end: END, days: 1 };
  expect(ageCard(logs, window)).toEqual({ early: 1, fit: 8, late: 1, total: 10 });
});

test('books for grown-ups stand on no child’s shelf until it has read them', () => {
  const shelf = [
    ...Array.from({ length: 24 }, (_, at) => book(`b${at}`)),
    book('x', { audience: 'adult' }),
  ];
  const usage = (logs: AnalyticsLog[]) =>
    computeReport(inputOf(logs, { shelf }), 'all', 'en', END)!.content.usage;
  // The adult book isn't counted here, and 24 books are one too few for the card.
  expect(usage([read('b1', END)])).toBeNull();
  expect(usage([read('x', END)])).toMatchObject({ total: 25, read: 1, unread: 24 });
  expect(unreadCountOf(inputOf([], { shelf, readBefore: new Set(['b1']) }))).toBe(23);
});

/**
 * With a birthday on 1 January, the child has reached this age on whatever day the test runs.
 */
const yearsOld = (years: number) => `${new Date().getFullYear() - years}-01-01`;
const member = (name: string, years: number, logs: AnalyticsLog[]) =>
  ({
    child: { id: name, name, birthday: yearsOld(years) } as Child,
    logs,
    plans: [],
  }) as CompareMember;

test('books go down to the child that they suit now, never those for grown-ups', () => {
  const listen_age = { min: 2, max: 6 };
  const shelf = [
    ...['a', 'b', 'c', 'd'].map((id) => book(id, { listen_age })),
    book('e', { listen_age: { min: 8, max: 12 } }),
  ];
  const logs = ['a', 'b', 'b', 'c', 'd', 'e'].map((id) => read(id, END));
  const members = [member('Ben', 4, [read('a', END)]), member('Mia', 8, logs)];
  const [found, ...more] = handDownCards(members, shelf);
  expect(more).toEqual([]);
  expect([found.olders[0].name, found.younger.name]).toEqual(['Mia', 'Ben']);
  // Ben has already read a, and e is for older children.
  expect(found.books.map(({ book_id }) => book_id)).toEqual(['b', 'c', 'd']);
  const forGrownUps = shelf.map((one) =>
    one.id === 'd' ? { ...one, audience: 'adult' as const } : one,
  );
  // Without d only two books remain, too few for a card.
  expect(handDownCards(members, forGrownUps)).toEqual([]);
  expect(compareAvailable(members)).toBe(false);
});

test('on a Monday morning last week is shared', () => {
  const logs = ['a 2024-05-10', 'a 2024-05-22', 'b 2024-05-23', 'b 2024-05-23'].map((one) => {
    const [book, day] = one.split(' ') as [string, string];
    return read(book, day, { duration_min: 10 });
  });
  // The reading of 10 May lies before the shared week. Book b leads with two reads against one.
  expect(weekShareOf(logs, '2024-05-27')).toMatchObject({
    which: 'last',
    start: '2024-05-20',
    end: '2024-05-26',
    books: [{ book_id: 'b' }, { book_id: 'a' }],
    days: 2,
    reads: 3,
    minutes: 30,
  });
  expect(weekShareOf(logs, '2024-06-03')).toBeNull();
});
