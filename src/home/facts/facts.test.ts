/*
 * Builds the facts of a tab, derives the flags with the real `shelfFlags` and checks what follows
 * from them: the main button's label and the hero's subline. The base is a parent with full rights
 * and a shelf of single books, and the cases change only what they are about.
 */
import { type AccessRecord } from '@/api/access';
import { type WeekProgress } from '@/milestones/week-progress';
import { strings } from '@/strings';

import { heroFacts } from '../hero/hero-facts';
import { mainAction } from '../pane/page-action';
import { shelfFlags, type TabFacts } from './facts';
import { type ShelfSnapshot } from './snapshot';

const t = strings('en');
const ALL = { log: true, inventory: true, plan: true, invite: true };
const PARENT: AccessRecord = {
  perms: ALL,
  pending: false,
  childId: null,
  isChild: false,
  childPerms: null,
  hasChild: true,
  isManager: true,
  canLog: true,
  isGuest: false,
};
const MIA = {
  id: 'mia',
  name: 'Mia',
  birthday: null,
  gender: null,
  avatar_url: null,
  sort_order: 1,
};

/**
 * The count and the list of books agree by default; where they differ, `known.count` wins. The
 * cast is enough because `shelfFlags` reads just these two fields of a snapshot.
 */
const facts = (books: number, change: Partial<TabFacts> = {}): TabFacts => ({
  access: PARENT,
  isGuest: false,
  noChild: false,
  awaitingSync: false,
  known: { count: books, unknown: false },
  snapshot: {
    shelfBooks: Array.from({ length: books }, () => ({ kind: 'single' })),
    currentChild: MIA,
  } as ShelfSnapshot,
  subTab: 'shelf',
  filter: 'all',
  ...change,
});

const action = (of: TabFacts) => {
  const nothing = () => {};
  const { access } = of;
  return mainAction({
    t,
    access,
    flags: shelfFlags(of),
    createList: nothing,
    fillChild: nothing,
  });
};

/**
 * `perms` still allows stocking, so `isChild` is what keeps the rule for few books away from a
 * child.
 */
const CHILD = { ...PARENT, isChild: true, childId: 'mia', isManager: false };

// Four books fall below the limit and five do not. That rule skips guests and children and needs a
// known count, so 2 books with `unknown` set are not few. With 4 books the wish tab offers
// scanning, since `inventoryAction` holds there only for an empty shelf. The arrow needs an empty
// shelf too, but a pending approval comes before it.
test.each<[string, TabFacts, string, boolean]>([
  ['an empty shelf is stocked first', facts(0), 'Stock the shelf', true],
  ['four books are few', facts(4), 'Stock the shelf', false],
  ['five are a shelf', facts(5), 'Scan to read', false],
  ['a guest looks at three', facts(3, { isGuest: true }), 'Scan to read', false],
  ['a child has two', facts(2, { access: CHILD }), 'Scan to read', false],
  ['wishes come before few books', facts(4, { subTab: 'wish' }), 'Scan to read', false],
  ['lists are made', facts(9, { subTab: 'lists' }), 'New list', false],
  ['but not by a child', facts(9, { subTab: 'lists', access: CHILD }), 'Scan to read', false],
  ['no birthday, no fitting books', facts(9, { filter: 'fit' }), 'Add child details', false],
  ['nobody may log', facts(9, { access: { ...PARENT, canLog: false } }), 'Scan a book', false],
  [
    'approval is awaited',
    facts(0, { access: { ...PARENT, pending: true } }),
    'Waiting for approval',
    false,
  ],
  [
    'books may still be on their way',
    facts(2, { known: { count: 2, unknown: true } }),
    'Scan to read',
    false,
  ],
])('%s', (_, of, label, guided) => {
  const offered = action(of);
  expect([offered.label, offered.guided ?? false]).toEqual([label, guided]);
});

const week = (unit: WeekProgress['unit'], done: number, today: number): WeekProgress => ({
  unit,
  done,
  today,
  target: unit === 'times' ? 5 : 70,
});

// The goal is 5 times or 70 minutes. Reaching it wins over a day without reading, as 5 and 0 show.
// Below it `today` matters: 30 minutes with 0 today asks for more, 30 with 30 today reports them.
test.each([
  ['times', 0, 0, 'Just one book with Mia tonight'],
  ['times', 1, 1, 'Mia has read 1 time this week'],
  ['times', 5, 0, 'Mia hit this week’s goal 🎉'],
  ['minutes', 30, 0, 'Mia: just 10 min today'],
  ['minutes', 30, 30, 'Mia has read 30 min this week'],
] as const)('%s, %i this week and %i today: %s', (unit, done, today, line) => {
  const of = facts(9);
  const hero = heroFacts({
    t,
    now: new Date(2026, 5, 11, 20),
    access: PARENT,
    flags: shelfFlags(of),
    noChild: false,
    childUnknown: false,
    logsKnown: true,
    currentChild: MIA,
    week: week(unit, done, today),
  });
  expect(hero.subline).toBe(line);
});

test('the first page says nothing that the first sync could prove wrong', () => {
  const of = facts(9);
  const known = { t, now: new Date(), access: PARENT, flags: shelfFlags(of), currentChild: MIA };
  const begun = { ...known, noChild: false, childUnknown: false, week: week('times', 3, 1) };
  // Three times are passed in, yet `weekDone` is 0 while the logs are unknown.
  const hero = heroFacts({ ...begun, logsKnown: false });
  expect(hero).toMatchObject({ subline: ' ', settled: false, weekDone: 0 });
  // The first sync has failed, but the service knows of a child. So the page must not say that the
  // family has none.
  const access = { ...PARENT, hasChild: false };
  const broken = heroFacts({ ...begun, access, logsKnown: true });
  expect(broken).toMatchObject({ subline: ' ', settled: true });
});
