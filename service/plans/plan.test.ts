/*
 * Checks which books a week's plan holds, what a swap brings, what is offered to a child that
 * reads alone, and which focus a book serves. Each test runs on a service of its own; `fill`
 * writes a family into it, and `plan` makes a week from whatever rows exist at that moment.
 * `weekOf` turns a week into a short string, so that a case can state it in one line. Earlier
 * plans count only once a test has written them to the `plans` rows, so the order of writing and
 * planning matters throughout.
 */
import { type AbilityKey } from '@/constants/abilities';
import { PENDING_TITLE } from '@/lib/book-title';
import { addDays } from '@/lib/day';
import { type PlanContent } from '@/store/plans';

import { insertBook } from '../books/catalogue';
import { type Insight } from '../catalogue/books';
import { writeRow } from '../core/rows';
import { testService } from '../test-client';
import { makePlan } from './plan';
import { type HomeBook } from './home-books';
import { focusServed } from './focus';
import { nextBooks } from './school';
import { swapBook } from './swap';
import { wordedPlan } from './wording';

/**
 * `fill`, `plan` and `swapFirst` read this when they are called. They can't be used inside the
 * tables of `test.each`, which are built before `beforeEach` has set it.
 */
let running: Awaited<ReturnType<typeof testService>>;
beforeEach(async () => {
  running = await testService();
});
afterEach(() => running.close());

/**
 * Rows are dated by counting back from this day. `plan` passes no day of its own, so the service's
 * today has to be the same one, or all numbers of days below would shift.
 */
const TODAY = '2026-03-02';
/**
 * On that day these children are three years and five months, eight years and one month, and
 * eleven years and five months old.
 */
const YEARS = { three: '2022-10-01', eight: '2018-02-01', eleven: '2014-10-01' };

/**
 * A book as a case describes it. What is left out gets a default in `fill`: `{}` is a Chinese book
 * for ages two to six that came home today, has no known page count and bears its id as its title.
 */
type Made = {
  title?: string;
  lang?: string;
  /** Null where nobody has evaluated the book. */
  ages?: [min: number, max: number] | null;
  /** From which age on the evaluation says that children read it alone. */
  alone?: number;
  /**
   * Null, which is also the default, leaves the length unknown. Cases that need a novel give 180
   * pages or more, or an age range from eight on.
   */
  pages?: number | null;
  acclaim?: number;
  audience?: string | null;
  /** What a parent may not want the child to meet. */
  notes?: string;
  /**
   * The id of the set. Its volumes are numbered in the order in which the case lists them.
   */
  set?: string;
  /**
   * Parts are numbered as in a set, but a series is just a name: no row is written for it.
   */
  series?: string;
  /** How many days ago the book came home. */
  came?: number;
  /** The box that the family keeps the book in, if that isn't the set that it belongs to. */
  box?: string;
};
/**
 * What a case says about the family. Days are counted back from today, so 0 is today and 30 is
 * thirty days ago.
 */
type Home = {
  /**
   * The order counts: it gives volumes and parts their numbers, and the last book is also picked
   * for the brother.
   */
  books: Record<string, Made>;
  goals?: object;
  /** A list that the child follows. */
  list?: string[];
  /**
   * The id of a book, of a set or of a box.
   */
  pick?: string;
  /** How many days ago a book was read. */
  read?: Record<string, number>;
  /** The book that the child disliked then. */
  disliked?: string;
  /** The page up to which a book was read then. */
  pageOf?: Record<string, number>;
  /**
   * Left out, the child is three years old. Null means that it has no birthday, as a default value
   * only replaces undefined.
   */
  born?: string | null;
};

/**
 * `many(3, 'a')` gives a1, a2 and a3, which all share one description. Names that look like whole
 * numbers, such as 11 and 12 from `many(2, '1')`, come before all other keys of an object,
 * wherever a case puts them.
 */
const many = (count: number, name: string, book: Made = {}): Record<string, Made> =>
  Object.fromEntries(Array.from({ length: count }, (_, at) => [`${name}${at + 1}`, book]));
/**
 * For `read`: `longAgo('a', 2)` is a1 and a2, both read 30 days ago. Such books are no longer new
 * to the child, and none of them was read later than another.
 */
const longAgo = (name: string, count: number) =>
  Object.fromEntries(Object.keys(many(count, name)).map((id) => [id, 30]));
/**
 * `mix(90)` asks for 90 parts Chinese and 10 parts English.
 */
const mix = (zh: number) => ({
  lang_mix: {
    mix: [
      ['zh', zh],
      ['en', 100 - zh],
    ],
  },
});
const ability = (key: AbilityKey, score: number) => [{ key, score, evidence: '' }];
const EROTICA = JSON.stringify({ audience: 'adult' });
/**
 * Volumes of a set of which no ages are known.
 */
const UNKNOWN_SET = { ages: null, set: 'set' };
/**
 * Without ages, only the page count tells these two kinds apart: n1 to n3 have 328 pages, p1 to p4
 * have 32.
 */
const UNEVALUATED = {
  ...many(3, 'n', { ages: null, pages: 328 }),
  ...many(4, 'p', { ages: null, pages: 32 }),
};
/**
 * Too old for a child of three by their ages alone, as no page count is given.
 */
const novels = (count: number) => many(count, 'n', { ages: [8, 12] });

/** Writes a family with one child, which is three years old unless `born` says otherwise. */
function fill({
  books,
  goals,
  list = [],
  pick,
  read = {},
  pageOf = {},
  disliked,
  born = YEARS.three,
}: Home) {
  const { service } = running;
  // `values` comes after `child_id`, so that a row can belong to someone else, as the brother's
  // pick below does.
  const add = (tab: string, id: string, values: object) =>
    writeRow(service, 'home', tab, id, { child_id: 'mia', ...values });
  add('children', 'mia', { birthday: born });
  // Up to three books a week may come from the followed list, unless the case sets another number.
  add('goals', 'goals', { list_per_week: 3, ...goals });
  const parts = new Map<string, number>();
  // Counts within one set or series, from 1. `Map.set` returns the map, so the `get` behind it
  // already reads the raised number. With s1 to s3 in the series Pip, a following n4 of Pip
  // becomes part 4.
  const nextIn = (whole: string) => parts.set(whole, (parts.get(whole) ?? 0) + 1).get(whole)!;
  const sets = new Set<string>();
  for (const [
    id,
    {
      title = id,
      lang = 'zh',
      ages = [2, 6],
      alone,
      pages = null,
      acclaim,
      notes,
      set,
      series,
      box,
      audience = null,
      came = 0,
    },
  ] of Object.entries(books)) {
    // Collected here and written after the loop, so that a set with several volumes is inserted
    // once.
    if (set) sets.add(set);
    // Null stays null in the JSON, while fields that are undefined vanish from it. A book with
    // `ages: null` and `alone: 12` thus has no listening age, but one for reading alone of 12 to
    // 17.
    const listen_age = ages && { min: ages[0], max: ages[1] };
    const independent_read_age = alone && { min: alone, max: alone + 5 };
    const content_notes = notes && [{ tag: notes }];
    insertBook(service, {
      id,
      title,
      pages,
      audience,
      insight: JSON.stringify({
        language_of_text: lang,
        listen_age,
        independent_read_age,
        acclaim,
        content_notes,
      }),
      ...(set && { parent_id: set, volume_no: nextIn(set) }),
      ...(series && { series, series_no: nextIn(series) }),
    });
    // With `came: 60`, this is 2026-01-01. Books are told apart as new or old by this date, so
    // cases about old ones have to set it.
    const created_at = addDays(TODAY, -came);
    // `set_id` only holds the box. A volume of a `set` is tied to its set by `parent_id` in the
    // catalogue instead, so the two ways to belong together can be tested apart.
    writeRow(service, 'home', 'family_books', id, { book_id: id, set_id: box, created_at });
  }
  // The set gets a catalogue row, but none in `family_books`: the family owns the volumes. The id
  // of a box gets no row here, unless it is also the set of some book.
  for (const id of sets) insertBook(service, { id, title: id, kind: 'set' });
  if (pick) add('plan_picks', pick, { book_id: pick });
  // Runs in every family, so that a pick leaking over from the other child would change the weeks.
  // In the first case below it is b20, which must not show up.
  add('plan_picks', 'brother', { child_id: 'leo', book_id: Object.keys(books).at(-1) });
  // The child follows this list in every case. Without `list` it is simply empty.
  add('list_follows', 'follow', { list_id: 'list' });
  add('book_lists', 'list', {});
  // Positions start at 0, but the number that a plan states starts at 1: a8 in `['a7', 'a8']` has
  // position 1 and shows as `a8#2`.
  list.forEach((book_id, position) =>
    add('book_list_items', book_id, { list_id: 'list', book_id, position }),
  );
  // The id of a log is that of its book, so there is one reading for each book here. Tests that
  // need more write further logs under other ids.
  for (const [book_id, days] of Object.entries(read))
    add('reading_logs', book_id, {
      book_id,
      read_at: addDays(TODAY, -days),
      page_no: pageOf[book_id],
      reaction: book_id === disliked ? 'not_interested' : null,
    });
}

/**
 * Sees the rows as they are now: called again after a swap or another reading, it may give another
 * week. A test that wants later plans to know of this one writes it to `plans` itself.
 */
const plan = () => makePlan(running.service, 'home', 'mia')!;

/**
 * Spaces part the days and plus signs the books of a day; `#2` marks the second place on a
 * followed list. A day without books leaves nothing between its spaces, so `n3  n4    ` has books
 * on the first and the third day only.
 */
const weekOf = ({ days = [] }: PlanContent) =>
  days
    .map(({ books = [] }) =>
      books
        .map(({ book_id, why }) => book_id + (why?.code === 'list' ? `#${why.n}` : ''))
        .join('+'),
    )
    .join(' ');

// Each case has the end of its name, the family and the expected week. Numbers close to a limit
// are chosen on purpose: of the half-read novels, one that was read 28 days ago still comes, and
// one at page 180 of 180 is over. With 15 books a week, the first day gets three and the others
// two each.
test.each<[string, Home, string]>([
  [
    'its own few books, not its brother’s, and none on two days running',
    { books: { ...many(3, 'a'), ...many(20, 'b', { ages: [7, 10] }) } },
    'a1 a2 a3 a1 a2 a3 a1',
  ],
  [
    'no novels as soon as one book fits, and none of its parents’ own books',
    { books: { ...many(1, 'a'), ...novels(8), ...many(8, 'p', { audience: 'adult' }) } },
    'a1 a1 a1 a1 a1 a1 a1',
  ],
  [
    'to a child of eleven its sister’s books, too, while it has one of its own',
    { books: { ...many(8, 'a'), ...novels(1) }, born: YEARS.eleven },
    'n1 a1 a2 a3 a4 a5 a6',
  ],
  [
    'what nobody has evaluated behind what fits, and no novels for it',
    { books: { ...many(4, '0', { ages: null }), ...many(1, 'a'), ...novels(8) } },
    'a1 01 02 03 04 a1 01',
  ],
  [
    'a book that is named after what the family asks for, before all whose ages are known',
    {
      books: { ...many(8, 'a'), d: { title: 'Our dinosaur', ages: null } },
      goals: { focuses: ['dinosaurs'] },
    },
    'd a1 a2 a3 a4 a5 a6',
  ],
  [
    'not the same book each week, even if no other one serves the child’s goal',
    {
      books: { ...many(8, 'a'), d: { title: 'Our dinosaur', ages: null } },
      goals: { focuses: ['dinosaurs'] },
      read: { ...longAgo('a', 8), d: 7 },
    },
    'a1 a2 a3 a4 a5 a6 a7',
  ],
  [
    'of books that nobody has evaluated those whose pages and titles suit',
    {
      books: {
        ...many(8, 'n', { lang: '', ages: null, pages: 240 }),
        ...many(3, 'p', { lang: '', ages: null, pages: 32 }),
        ...many(8, 'z', { title: '晚安，月亮', lang: '', ages: null, pages: 32 }),
      },
      goals: { lang_mix: { only: ['en'] } },
    },
    'p1 p2 p3 p1 p2 p3 p1',
  ],
  [
    'a child without a birthday what suits those who are read the same books',
    {
      books: { ...novels(8), ...many(8, 'b', { ages: [0, 1] }), ...many(8, 'a') },
      read: { a6: 1, a7: 2, a8: 3 },
      born: null,
    },
    'a1 a2 a3 a4 a5 a8 a7',
  ],
  [
    'no novel to a child without a birthday that hears nothing but unevaluated picture books',
    { books: UNEVALUATED, read: { p1: 1, p2: 2 }, born: null },
    'p3 p4 p2 p1 p3 p4 p2',
  ],
  [
    'novels and picture books to such a child if it hears both',
    { books: UNEVALUATED, read: { p1: 1, n1: 2 }, born: null },
    'n2 n3 p2 p3 p4 n1 p1',
  ],
  [
    'no novel for teenagers to a child of eight, even if only its age for reading alone is known',
    {
      books: {
        ...many(1, 'a', { ages: [4, 9] }),
        ...many(6, 't', { ages: null, alone: 12, pages: 350 }),
      },
      born: YEARS.eight,
    },
    'a1 a1 a1 a1 a1 a1 a1',
  ],
  [
    'first the novel that was read half, but no picture book, and none that is over or was given up',
    {
      books: { ...many(8, 'a'), ...many(4, 'n', { ages: [8, 12], pages: 180 }), p: { pages: 64 } },
      read: { n1: 0, n2: 29, n3: 28, n4: 7, p: 7 },
      pageOf: { n1: 40, n2: 40, n3: 40, n4: 180, p: 20 },
    },
    'n3 a1 a2 a3 a4 a5 a6',
  ],
  [
    'more of a book for adults only if the family has begun to read it to the child',
    {
      books: { ...many(8, 'a'), ...many(2, 'p', { audience: 'adult', pages: 180 }) },
      read: { p1: 2 },
      pageOf: { p1: 40 },
    },
    'p1 a1 a2 a3 a4 a5 a6',
  ],
  [
    'no more half-read novels than there is time for, and those that were read last',
    {
      books: { ...many(8, 'a'), ...many(4, 'n', { ages: [8, 12], pages: 180 }) },
      goals: { times_per_week: 2 },
      read: { n1: 5, n2: 4, n3: 1, n4: 2 },
      pageOf: { n1: 40, n2: 40, n3: 40, n4: 40 },
    },
    'n3  n4    ',
  ],
  [
    'a small child more novels only in place of picture books that it has just heard',
    {
      books: { ...many(6, 'a'), ...many(3, 'n', { pages: 180, acclaim: 2 }) },
      read: { a5: 1, a6: 0, n2: 3 },
      pageOf: { n2: 40 },
    },
    'n2 a1 a2 a3 a4 n1 n3',
  ],
  [
    'several novels from eight years on',
    {
      books: {
        ...many(6, 'a', { ages: [4, 9] }),
        ...many(3, 'n', { ages: [8, 12], pages: 180, acclaim: 2 }),
      },
      born: YEARS.eight,
    },
    'n1 n2 n3 a1 a2 a3 a4',
  ],
  [
    'what was read longest ago, however good the others are',
    {
      books: { ...many(5, 'a', { acclaim: 2 }), ...many(5, 'b') },
      read: { a1: 1, a2: 3, a3: 50, a4: 70, a5: 90, b1: 2, b2: 4, b3: 60, b4: 80, b5: 100 },
    },
    'b5 a5 b4 a4 b3 a3 b2',
  ],
  [
    'what nobody has evaluated in turn with old books, though not out of its order',
    {
      books: { ...many(4, 'a'), ...many(2, '0', { ages: null }), ...many(2, '1', UNKNOWN_SET) },
      read: longAgo('a', 4),
    },
    'a1 01 a2 02 a3 11 a4',
  ],
  [
    'a set and a series from their first books on',
    {
      books: {
        ...many(2, 's', { set: 'set' }),
        s3: { set: 'set', acclaim: 2 },
        ...many(2, 'p', { series: 'Pip' }),
        p3: { series: 'Pip', acclaim: 2 },
        a1: {},
      },
    },
    'a1 p1 s1 p2 s2 p3 s3',
  ],
  [
    'none of a series that stands beside its box before those in the box',
    {
      books: {
        ...many(3, 's', { set: 'set', series: 'Pip' }),
        n4: { series: 'Pip', acclaim: 2 },
        ...many(8, 'a'),
      },
      read: { s1: 30 },
    },
    's2 a1 a2 a3 a4 a5 a6',
  ],
  [
    'the next book of a set, and what was picked of it in its order',
    { books: { ...many(8, 'a'), ...many(4, 's', { set: 'set' }) }, read: { s1: 30 }, pick: 's3' },
    's2 s3 a1 a2 a3 a4 a5',
  ],
  [
    'the next book of a series before all others',
    { books: { ...many(8, 'a'), ...many(3, 's', { series: 'Pip' }) }, read: { s1: 30 } },
    's2 a1 a2 a3 a4 a5 a6',
  ],
  [
    'no further chapter book of a series while one is half read',
    {
      books: { ...many(8, 'a'), ...many(3, 'n', { series: 'Moor', pages: 180 }) },
      read: { ...longAgo('a', 8), n1: 3 },
      pageOf: { n1: 40 },
    },
    'n1 a1 a2 a3 a4 a5 a6',
  ],
  [
    'what the child dislikes last, where there are hardly any others',
    { books: many(3, 'a'), read: longAgo('a', 3), disliked: 'a1' },
    'a2 a3 a1 a2 a3 a1 a2',
  ],
  [
    'the next book of a set that was picked',
    {
      books: { ...many(8, 'a'), ...many(3, 's', { set: 'set', ages: [8, 12] }) },
      read: { s1: 9 },
      pick: 'set',
    },
    's2 a1 a2 a3 a4 a5 a6',
  ],
  [
    'a book that came in a gift box that was picked',
    { books: { ...many(8, 'a'), b: { ages: [8, 12], box: 'box' } }, pick: 'box' },
    'b a1 a2 a3 a4 a5 a6',
  ],
  [
    'the book of a picked set that was read longest ago, once all are read',
    {
      books: { ...many(8, 'a'), ...many(2, 's', { set: 'set' }) },
      read: { s1: 2, s2: 4 },
      pick: 'set',
    },
    's2 a1 a2 a3 a4 a5 a6',
  ],
  [
    'a part that nobody has evaluated only to the ages of its series',
    {
      books: {
        ...many(3, 'n', { ages: [8, 12], series: 'Moor' }),
        n4: { ages: null, series: 'Moor' },
        a: {},
      },
    },
    'a a a a a a a',
  ],
  [
    'what nobody has identified only where the family picked it',
    { books: { ...many(6, 'a'), ...many(3, '0', { title: PENDING_TITLE }) }, pick: '01' },
    '01 a1 a2 a3 a4 a5 a6',
  ],
  [
    'one book of a list that the child has heard already, if there are two evenings',
    {
      books: many(9, 'a'),
      goals: { times_per_week: 2 },
      read: { a7: 5, a8: 9 },
      list: ['a7', 'a8'],
    },
    'a8#2  a1    ',
  ],
  [
    'the volumes of a set in the place that it has on a list',
    { books: { ...many(6, 'a'), ...many(4, 'v', { set: 'set' }) }, list: ['a6', 'set'] },
    'a6#1 v1#2 v2#2 a1 a2 a3 a4',
  ],
  [
    'the second language where the first one is missing',
    { books: many(9, 'a', { lang: 'en' }), goals: { times_per_week: 8, ...mix(90) } },
    'a1+a2 a3 a4 a5 a6 a7 a8',
  ],
  [
    'the first language where the second one has too few',
    { books: { ...many(8, 'a'), en: { lang: 'en' } }, goals: { times_per_week: 15, ...mix(40) } },
    'en+a1+a2 en+a3 en+a4 en+a5 en+a6 en+a7 a8+en',
  ],
])('a week brings %s', (_, home, week) => {
  fill(home);
  expect(weekOf(plan())).toBe(week);
});

test('a book for adults comes if it was picked or is on a followed list, but erotica never does', () => {
  const adult: Made = { audience: 'adult' };
  fill({
    books: { ...many(8, 'a'), p: adult, l: adult, e: { ...adult, set: 'box' } },
    pick: 'p',
    list: ['e', 'l'],
  });
  const { db } = running.service;
  // Only possible after `fill`, which has created the row of the box as the set of e. The box
  // shares its ISBN with the outside book below, so e can only be recognised by way of its set.
  db.run(`UPDATE books SET isbn = '9780000000002' WHERE id = 'box'`);
  db.run(`INSERT INTO outside_books (isbn, at, book) VALUES ('9780000000002', 0, ?)`, EROTICA);
  // l keeps the number 2, although e, the first on the list, is left out: the number is the place
  // on the list, not among the planned books.
  expect(weekOf(plan())).toBe('p l#2 a1 a2 a3 a4 a5');
});

/** Swaps the first day's book several times. Returns the plan, and the books that came. */
function swapFirst(content: PlanContent, times: number, madeOn = TODAY) {
  const came: string[] = [];
  for (let turn = 0; turn < times; turn++) {
    const ours = { familyId: 'home', childId: 'mia', plan: content, madeOn };
    // Read anew each turn, so from the second turn on, the book that leaves is the one that the
    // turn before brought in.
    const leaves = content.days![0]!.books![0]!.book_id;
    content = swapBook(running.service, { ...ours, leaves, reason: '', fromList: false })!.plan;
    // Stored before the next turn, under the same id each time, so that one row holds the latest
    // state of the plan, with all that was swapped out of it.
    writeRow(running.service, 'home', 'plans', 'plan', { child_id: 'mia', content });
    came.push(content.days![0]!.books![0]!.book_id);
  }
  return { content, came: came.join(' ') };
}

// After the name and the family come the books that the swaps bring one after another, the week
// after the last swap, and the week of a new plan made then.
test.each<[string, Home, string, string, string]>([
  [
    'another one for its age, though it comes again',
    { books: { ...many(5, 'a'), ...many(9, 'b', { ages: [7, 10] }) } },
    'a3',
    'a3 a2 a3 a4 a5 a4 a2',
    'a2 a3 a4 a5 a1 a2 a3',
  ],
  [
    'none that was swapped away, and in the next plan only after all others',
    { books: many(9, 'a') },
    'a8 a9 a3 a4',
    'a4 a2 a5 a4 a5 a6 a7',
    'a2 a4 a5 a6 a7 a1 a3',
  ],
  [
    'what was swapped away first where nothing else is left',
    { books: many(3, 'a') },
    'a3 a2 a1',
    'a1 a3 a1 a3 a1 a3 a1',
    'a1 a2 a3 a1 a2 a3 a1',
  ],
  [
    'what nobody has evaluated rather than an old one again',
    {
      books: { ...many(9, 'a'), ...many(6, '0', { ages: null }) },
      read: longAgo('a', 9),
      pick: '01',
    },
    '04',
    '04 a1 a2 02 a3 03 a4',
    '01 a1 a2 02 a3 03 a4',
  ],
  [
    'another novel, also for a small child, if it was the only one',
    { books: { ...many(7, 'a'), ...many(2, 'n', { pages: 180, acclaim: 2 }) } },
    'n2',
    'n2 a1 a2 a3 a4 a5 a6',
    'n2 a1 a2 a3 a4 a5 a6',
  ],
  [
    'none of a series whose first part was swapped away',
    { books: { ...many(7, 'a'), ...many(3, 's', { series: 'Pip', acclaim: 1 }) } },
    'a7 a2',
    'a2 a1 a2 a3 a4 a5 a6',
    'a1 a2 a3 a4 a5 a6 s2',
  ],
])('instead of a book comes %s', (_, home, came, week, next) => {
  fill(home);
  // As many swaps as books are expected: `a8 a9 a3 a4` stands for four.
  const swapped = swapFirst(plan(), came.split(' ').length);
  // The last `plan()` has to come after the swaps, as it must find the stored plan and leave out
  // or put back what was swapped away.
  expect([swapped.came, weekOf(swapped.content), weekOf(plan())]).toEqual([came, week, next]);
});

test('a book was last read so many days before its day, also when another made room for it', () => {
  // a1 was read 8 days ago, a2 7 days ago, and so on to a8, read yesterday.
  fill({ books: many(8, 'a'), read: { a1: 8, a2: 7, a3: 6, a4: 5, a5: 4, a6: 3, a7: 2, a8: 1 } });
  const daysOf = ({ days = [] }: PlanContent) => days.map(({ books }) => books![0]!.why!.days);
  const made = plan();
  const { content } = swapFirst(made, 1);
  // Each book waits one day longer in the week than the one before it, but was read a day later:
  // a1 has 8 + 0 days, a2 has 7 + 1, a7 has 2 + 6. The swap puts a8 on the first day, where its
  // reading is 1 day ago.
  expect([daysOf(made), daysOf(content)]).toEqual([Array(7).fill(8), [1, ...Array(6).fill(8)]]);
});

// The number shifts the day on which the plan was made. With -3, its first day is over; with 0,
// the first day is today, and a reading of a1 is logged on it.
test.each([
  ['is over', -3, []],
  ['has seen it read', 0, [TODAY]],
])('a day that %s keeps its book, whatever takes its place from now on', (_, made, read) => {
  fill({ books: many(4, 'a') });
  // Made before the reading is logged, as that would otherwise change the plan itself.
  const content = plan();
  for (const read_at of read) {
    const log = { child_id: 'mia', book_id: 'a1', read_at: `${read_at} 19:30:00` };
    writeRow(running.service, 'home', 'reading_logs', 'log', log);
  }
  const swapped = swapFirst(content, 1, addDays(TODAY, made)).content;
  // a1 is the book that is swapped away. It stays on the first day and comes on none of the days
  // after it.
  expect(weekOf(swapped)).toBe('a1 a2 a3 a4 a3 a2 a3');
});

/** Stores a plan as one that was made before. */
const madeBefore = (daysAgo: number, content: PlanContent) =>
  writeRow(running.service, 'home', 'plans', `made ${daysAgo} days ago`, {
    child_id: 'mia',
    content,
    created_at: addDays(TODAY, -daysAgo),
  });

test.each([5, 8, 14])('each further plan of a day begins with another of %i books', (count) => {
  fill({ books: many(count, 'a') });
  const firsts: string[] = [];
  for (let no = 0; no < 6; no += 1) {
    // The last argument is the plan on the screen. In the first round `plan -1` names none, and
    // `seenToday` finds nothing seen for such an id.
    const content = makePlan(running.service, 'home', 'mia', TODAY, `plan ${no - 1}`)!;
    // `plansOf` sorts by this value, so the minutes keep the plans of one day in order.
    const created_at = `${TODAY} 20:0${no}:00`;
    writeRow(running.service, 'home', 'plans', `plan ${no}`, {
      child_id: 'mia',
      content,
      created_at,
    });
    firsts.push(weekOf(content).split(' ')[0]!);
  }
  // Compares each first book with the one just before it. An older one may return, as it must with
  // five books and six plans. The very first is compared with undefined and passes.
  expect(firsts.filter((book, no) => book === firsts[no - 1])).toEqual([]);
});

test('a plan for new goals brings the books that serve them, also those just seen', () => {
  fill({ books: { a0: { title: '恐龙来了' }, ...many(14, 'a') } });
  // Its date is today, so that its books count as seen today.
  const seen = { child_id: 'mia', content: plan(), created_at: TODAY };
  writeRow(running.service, 'home', 'plans', 'seen', seen);
  // A function, because it has to run both before and after the goals change.
  const again = () => weekOf(makePlan(running.service, 'home', 'mia', TODAY, 'seen')!);
  // Without goals, the second plan avoids all seven books of the first. Ids are sorted as text,
  // which is why a10 comes before a2.
  expect([weekOf(seen.content), again()]).toEqual([
    'a0 a1 a10 a11 a12 a13 a14',
    'a2 a3 a4 a5 a6 a7 a8',
  ]);
  // Now a0 serves a goal that it wasn't chosen for when it was seen, so it comes back. a1, seen as
  // well but serving no goal, stays away.
  writeRow(running.service, 'home', 'goals', 'goals', { child_id: 'mia', focuses: ['恐龙'] });
  expect(again()).toBe('a0 a2 a3 a4 a5 a6 a7');
});

test('a new book gets two evenings, the next part of a series three, whatever is read on them', () => {
  const series = { ...many(2, 's', { series: 'Pip' }), ...many(2, 't', { series: 'Moor' }) };
  const books = { ...many(9, 'a'), ...series, once: {}, twice: {}, swapped: {}, old: { came: 60 } };
  // s1 and t1 are read, which makes s2 and t2 the next parts. a9 and a8 were read on evenings of
  // the plan below, in place of what it had planned.
  fill({ books, read: { ...longAgo('a', 9), s1: 30, t1: 30, a9: 1, a8: 2 } });
  // These days are 3, 2 and 1 days ago, so t2 has had three evenings, s2 and twice two, once and
  // old one.
  const days = [['t2'], ['t2', 's2', 'twice'], ['t2', 's2', 'twice', 'once', 'old']];
  madeBefore(3, {
    days: days.map((ids) => ({ books: ids.map((book_id) => ({ book_id })) })),
    swapped_out: ['swapped'],
  });
  // s2 has its third evening left and once its second. t2 and twice have used up theirs, swapped
  // was swapped away, and old came home 60 days ago and isn't new any more.
  expect(weekOf(plan())).toBe('s2 once a1 a2 a3 a4 a5');
});

test('planned books that stayed unread until their day was over make room for others', () => {
  fill({ books: many(9, 'a') });
  const { days } = plan()!;
  // Its days are 2 days ago, yesterday, today and so on. Only a1 and a2 have had their evening; a3
  // is today's book, and today doesn't count as before.
  madeBefore(2, { days });
  // Of this plan, only the first day came before the other plan took its place.
  madeBefore(3, { days: days!.slice(1) });
  // A phone may have sent anything as a plan.
  madeBefore(9, { days: [{ books: null }] } as unknown as PlanContent);
  // The older plan also had a3 and a4, but for days that the newer one took over, so they still
  // come first.
  expect(weekOf(plan())).toBe('a3 a4 a5 a6 a7 a8 a9');
});

test('a half-read novel that was swapped away only comes again once the child has gone back to it', () => {
  const books = { ...many(8, 'a'), ...many(3, 'n', { pages: 180 }) };
  // The plan below began 17 days ago, so its week ended 11 days ago. n2 was read after that, n1
  // before the plan. n3 was read within the week, perhaps before it was swapped away, and so
  // doesn't come.
  fill({ books, read: { n1: 18, n2: 10, n3: 15 }, pageOf: { n1: 40, n2: 40, n3: 40 } });
  // Nobody knows on which of the plan's days n3 was swapped away.
  madeBefore(17, { days: [], swapped_out: ['n1', 'n2', 'n3'] });
  // A newer plan without swaps must not make the older swaps forgotten.
  madeBefore(1, { days: [] });
  expect(weekOf(plan())).toBe('n2 a1 a2 a3 a4 a5 a6');
});

test.each([
  ['nobody logs any readings', {}, 60],
  ['all were read long ago', longAgo('a', 9), 28],
])('planned books still make room weeks later, if %s', (_, read, daysAgo) => {
  fill({ books: many(9, 'a'), read });
  // The argument is worked out first, so this plan is made while no former one exists. It takes a1
  // to a7, which leaves a8 and a9 to open the next week.
  madeBefore(daysAgo, plan());
  expect(weekOf(plan())).toBe('a8 a9 a1 a2 a3 a4 a5');
});

test.each([
  ['goes on with its second book, if nobody logs any readings', {}, 's2 a1 a2 a3 a4 a5 a6'],
  ['begins anew, if only other books were read since', { b: 1 }, 's1 s2 a1 a2 a3 a4 a5'],
])('a series that was planned before %s', (_, read, week) => {
  const came = 60;
  // All came home long ago, so that none gets its place for being new.
  const books = {
    ...many(2, 's', { series: 'Pip', came }),
    ...many(6, 'a', { came }),
    b: { came },
  };
  fill({ books, read });
  const ids = ['s1', ...Object.keys(many(6, 'a')), 'b'];
  // One book for each day, from 40 to 33 days ago. In the second case b has a reading from
  // yesterday, which shows that the family does log, and s1 without one counts as unread.
  madeBefore(40, { days: ids.map((book_id) => ({ books: [{ book_id }] })) });
  expect(weekOf(plan())).toBe(week);
});

test('a part that stays unread on two planned evenings holds up the others no longer', () => {
  const books = { ...many(9, 'a'), ...many(3, 'n', { series: 'Moor', pages: 180 }) };
  // The last readings of a1 to a3 push them behind the others, so that only n1 and n2 change
  // between the two weeks.
  fill({ books, read: { ...longAgo('a', 9), a1: 1, a2: 2, a3: 3 } });
  madeBefore(4, { days: [{ books: [{ book_id: 'n1' }] }] });
  expect(weekOf(plan())).toBe('n1 a4 a5 a6 a7 a8 a9');
  // The second evening for n1. Both plans stay stored, as their ids contain different days.
  madeBefore(3, { days: [{ books: [{ book_id: 'n1' }] }] });
  expect(weekOf(plan())).toBe('n2 a4 a5 a6 a7 a8 a9');
});

test('a series goes on where the family logs only one of the planned books now and then', () => {
  // a1 was read 8 days ago, the very day on which the plan below has it. The plan's other books
  // have no reading, and s1 must still count as heard for s2 to follow.
  fill({ books: { ...many(7, 'a'), ...many(2, 's', { series: 'Pip' }) }, read: { a1: 8 } });
  const ids = [...Object.keys(many(7, 'a')), 's1'];
  madeBefore(8, { days: ids.map((book_id) => ({ books: [{ book_id }] })) });
  expect(weekOf(plan())).toBe('s2 a1 a2 a3 a4 a5 a6');
});

test('a child gets again what it loved the last time, not what it liked less since or has grown tired of', () => {
  // Gives each book a reading without a reaction 30 days ago, between the ones that follow.
  fill({ books: many(7, 'a'), read: longAgo('a', 7) });
  const read = (book_id: string, daysAgo: number, reaction: string | null) =>
    writeRow(running.service, 'home', 'reading_logs', `${book_id} ${daysAgo}`, {
      child_id: 'mia',
      book_id,
      reaction,
      read_at: addDays(TODAY, -daysAgo),
    });
  read('a7', 50, 'not_interested');
  read('a7', 20, 'loved');
  // A later reading without a reaction doesn't undo the love of the one before it.
  read('a7', 10, null);
  read('a6', 50, 'loved');
  read('a6', 40, 'neutral');
  read('a1', 50, 'loved');
  read('a1', 40, 'not_interested');
  const made = plan();
  // a7 comes twice, on the first and the last day. a1, disliked since, is missing. The week is
  // read before the swap, which stores a changed plan.
  expect([weekOf(made), swapFirst(made, 1).came]).toEqual(['a7 a2 a3 a4 a5 a6 a7', 'a3']);
});

test('followed lists take turns, and a half-read book is its list’s next one', () => {
  const books = { ...many(8, 'a'), ...many(4, 'b'), ...many(4, 'n', { pages: 180 }) };
  const halfRead = { read: { n1: 2, n2: 1 }, pageOf: { n1: 40, n2: 40 } };
  // Two books a week may come from lists. n1 and n2 are half read, and both are on the list.
  fill({ books, ...halfRead, list: ['n1', 'n2', 'n3', 'n4'], goals: { list_per_week: 2 } });
  const { service } = running;
  writeRow(service, 'home', 'book_lists', 'short', {});
  writeRow(service, 'home', 'list_follows', 'later', {
    child_id: 'mia',
    list_id: 'short',
    position: 1,
  });
  writeRow(service, 'home', 'book_list_items', 'item', { list_id: 'short', book_id: 'b4' });
  // n2 was read last and comes as a half-read novel, without a number. n1 is the next of the first
  // list, and the second list gets the other place.
  expect(weekOf(plan())).toBe('n2 n1#1 b4#1 a1 a2 a3 a4');

  writeRow(service, 'home', 'goals', 'goals', { child_id: 'mia', list_per_week: 1 });
  const former = plan();
  expect(weekOf(former)).toBe('n2 n1#1 a1 a2 a3 a4 a5');
  // Its seven days are all over by today. The first list has had its turn in them, so the only
  // place goes to the second one, and n1 comes without a number.
  madeBefore(7, former);
  expect(weekOf(plan())).toBe('n2 n1 b4#1 a6 a7 a8 b1');
});

test('the sentence below the plan changes with its books, and says the same in both languages', () => {
  // Thirty weeks that differ in a single book, enough for each of the six sentences to turn up.
  const weeks = Object.keys(many(30, 'a')).map((book_id) => ({ days: [{ books: [{ book_id }] }] }));
  const said = (lang: 'zh' | 'en') =>
    weeks.map((week) => wordedPlan(running.service.db, 'home', week, lang).tips);
  const english = said('en');
  const pairs = said('zh').map((tip, at) => `${tip} ${english[at]}`);
  // Six pairs for six English sentences: if a sentence were paired with different ones in the
  // other language, there would be more pairs.
  expect([new Set(english).size, new Set(pairs).size]).toEqual([6, 6]);
});

test('content that is left out for a child is neither planned nor offered to one that reads alone', () => {
  const tags = ['scary', 'violence', 'values', 'death_loss'];
  // Each book has its tag as its id, so the week shows directly which content got through.
  fill({ books: Object.fromEntries(tags.map((notes) => [notes, { notes }])) });
  const prefer = (tag: string, level: string, child_id: string | null) => {
    const said = { tag, level, child_id };
    writeRow(running.service, 'home', 'content_prefs', `${tag} ${child_id}`, said);
  };
  prefer('scary', 'block', null);
  // What is set for the child itself counts, even if something else is set for all children later.
  // Settings for its brother don't count.
  prefer('violence', 'notify', 'mia');
  prefer('violence', 'block', null);
  prefer('death_loss', 'block', 'mia');
  prefer('values', 'block', 'leo');
  expect(weekOf(plan())).toBe('values violence values violence values violence values');
  const next = { familyId: 'home', childId: 'mia', skip: [], count: 4 };
  const offered = nextBooks(running.service, next).map(({ book_id }) => book_id);
  // Sorted, as only the choice matters here. Four were asked for, but two are left.
  expect(offered.sort()).toEqual(['values', 'violence']);
});

test('who reads alone gets no picture books that nobody has evaluated before novels', () => {
  const unread = { a: { ages: null, pages: 32 }, b: { ages: null }, n: { ages: null, pages: 180 } };
  fill({ books: unread, born: YEARS.eleven });
  const next = { familyId: 'home', childId: 'mia', skip: [], count: 1 };
  const why = { code: 'new_arrival' };
  // Only one book is asked for, so it has to be the novel, though all three lack an evaluation.
  expect(nextBooks(running.service, next)).toMatchObject([{ book_id: 'n', why }]);
});

test('who reads alone begins a set with its first book', () => {
  // The last volume is the best rated and has the closest age range, which would draw it forward
  // if the order of the set didn't count.
  const last = { s4: { set: 'set', acclaim: 2, ages: [3, 4] as [number, number] } };
  fill({ books: { ...many(3, 's', { set: 'set' }), ...last } });
  const next = { familyId: 'home', childId: 'mia', skip: [], count: 4 };
  const ids = nextBooks(running.service, next).map(({ book_id }) => book_id);
  // Not sorted, since here the order is the point.
  expect(ids).toEqual(['s1', 's2', 's3', 's4']);
});

// Only the insight is given, no title. The same ability serves the focus with a score of 3, but
// not with 2.
test.each<[string, Insight, string | undefined]>([
  ['noises in the tummy', { abilities: ability('health', 3), genres: ['growth'] }, undefined],
  ['a bus that goes to sleep', { abilities: ability('language', 3), themes: ['睡前'] }, '睡前安抚'],
  ['a farewell', { abilities: ability('social', 3) }, '情绪管理'],
  ['a race with friends', { abilities: ability('social', 2) }, undefined],
])('a book about %s serves the focus that it is about', (_, insight, focus) =>
  expect(focusServed({ insight } as HomeBook, ['睡前安抚', '情绪管理'])).toBe(focus),
);

// The first word is the state of the evaluation, and anything after a comma marks a book that the
// evaluation didn't know. The title counts where there is no such knowledge. Sharing just 挑战 with
// the focus isn't enough.
test.each([
  ['none', 'The Dinosaur Who Sneezed', 'dinosaurs', true],
  ['none', '挑战不可能的小熊', '挑战一点难度', false],
  ['done', 'The Dinosaur Who Sneezed', 'dinosaurs', false],
  ['done, of a book that nobody knows', 'The Dinosaur Who Sneezed', 'dinosaurs', true],
])('evaluation %s: whether “%s” serves “%s”', (state, title, focus, isServed) => {
  // Without a comma the second part is undefined, and with one it is a text that counts as true.
  const [ai_status, isUnknown] = state.split(',');
  const insight = isUnknown ? { evidence_level: 'none' } : {};
  const home = { book: { title, ai_status }, insight } as HomeBook;
  expect(focusServed(home, [focus])).toBe(isServed ? focus : undefined);
});
