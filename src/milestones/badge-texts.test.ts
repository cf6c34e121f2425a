/*
 * Pins down the wording about badges: titles, the teaser line, the text after a reading, share
 * cards and the timeline of a series. The helpers at the top build badges, targets and states with
 * just the fields a case needs, on top of an empty state computed from no data. Expected dates
 * rely on the clock that is set before each test.
 */
import { PENDING_TITLE } from '@/lib/book-title';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { en } from '@/strings/en';
import { zh } from '@/strings/zh';

import { setClock } from '../../tests/support/clock';
import { type BadgeKey, type EarnedBadge, earnedAt, type NextTarget } from './badge';
import { achievementCopy, badgeDate, badgeTitle, teaserLine } from './badge-texts';
import { computeMilestones, type MilestoneState } from './milestones';
import { badgeCardCopy, badgeCardShowsTitle } from './share/card-copy';
import { honeycomb } from './share/badge-hero';
import { milestoneDetails, timelineOf } from './sheet/milestone-details';

// With today fixed in March 2025, days of 2025 are written without their year and those of 2024
// with it.
beforeEach(() => setClock('2025-03-10 12:00'));
afterEach(() => jest.useRealTimers());

const log = {
  id: 'l',
  book_id: 'moon',
  title: 'Moon',
  read_at: '2025-03-05 19:00:00',
} as AnalyticsLog;
const book = { book_id: 'moon', title: 'Moon', cover_url: null };
/**
 * A reread badge takes its title from `book`, so it gets one by default. `more` is spread last and
 * can replace it.
 */
const earned = (key: BadgeKey, tier: number | null = null, more: Partial<EarnedBadge> = {}) =>
  earnedAt(key, tier, log, { ...(key === 'reread' && { book }), ...more });

/**
 * `progress` can stay 0, because the teaser works out nearness from `remaining` and `tier`.
 */
const next = (key: NextTarget['key'], tier: number, have: number): NextTarget => ({
  key,
  tier,
  have,
  remaining: tier - have,
  progress: 0,
  book: null,
});

/**
 * The base for `state`, so that each test names only the fields it is about.
 */
const nothing = computeMilestones({
  child: null,
  logs: [],
  plans: [],
  setVolumes: new Map(),
  setRefs: new Map(),
  readBefore: null,
  shelfHasEnglish: false,
  members: [],
  lists: [],
});
const state = (more: Partial<MilestoneState>): MilestoneState => ({ ...nothing, ...more });
const series = (...targets: NextTarget[]) =>
  targets.map((target) => ({ key: target.key, earned: [], next: target }));

// Near means that less than a quarter is missing. Here 2 of 50 (0.04) beats 5 of 25 (0.2), while
// 20 of 50 (0.4) is too far, so the newest badge is named.
test.each([
  [
    'the badge that is nearly there',
    [next('count', 50, 48), next('books', 25, 20)],
    '50 reads: 2 reads to go',
  ],
  ['the newest one while none is near', [next('count', 50, 30)], 'Latest · Page one · Mar 5'],
])('the teaser tells %s', (_, targets, line) =>
  expect(teaserLine(en, state({ earned: [earned('first')], series: series(...targets) }))).toBe(
    line,
  ),
);

test('what a reading is about to bring', () => {
  const copy = (...badges: EarnedBadge[]) =>
    achievementCopy(en, badges, state({ firstDay: '2024-12-24' }));
  expect(copy(earned('first'), earned('solo'))).toEqual({
    title: 'Page one · All by myself',
    sub: 'Two at once with this read',
  });
  expect(copy(earned('count', 50)).sub).toBe('Counting from the first one on Dec 24, 2024');
  // Seven days that include today, March 10, begin six days earlier, on March 4.
  expect(copy(earned('streak', 7)).sub).toBe('Every day since Mar 4');
  expect(badgeDate(zh, '2024-12-24')).toBe('2024年12月24日');
});

// In the last case the three badges at the end of the list are named, last one first, and "and
// more" stands for the first.
test.each([
  ['one with its book', [earned('count', 50)], true, '50 reads', 'Mar 5 · Moon'],
  [
    'one whose book is hidden',
    [earned('reread', 5)],
    false,
    'Same book read 5 times',
    'Mar 5 · Read the same book 5 times',
  ],
  [
    'the same picture once',
    [earned('reread', 5), earned('reread', 5)],
    false,
    '2 new badges',
    'Same book read 5 times',
  ],
  [
    'three of many',
    [earned('first'), earned('solo'), earned('six'), earned('english')],
    true,
    '4 new badges',
    'Hello, English, All-rounder, All by myself and more',
  ],
])('a card names %s', (_, badges, covers, title, line) =>
  expect(badgeCardCopy(badges, { covers }, 'en')).toEqual({ title, line }),
);

test('a book that nobody knows yet is called so in the user’s language', () => {
  const badge = earned('reread', 5, { book: { ...book, title: PENDING_TITLE } });
  expect(badgeTitle(en, badge)).toBe('Unidentified · 5 times');
});

test('a card offers to hide a title only where there is one', () => {
  // Here the pending title is in the log, not in `book`, because a count badge is named together
  // with its reading's book.
  const nameless = earned('count', 10, { log: { ...log, title: PENDING_TITLE } });
  const cards = [[earned('streak', 7)], [earned('count', 10)], [nameless], []];
  expect(cards.map(badgeCardShowsTitle)).toEqual([false, true, false, false]);
});

// The third cell lies midway below the other two: 23 and 158 give 90.5, rounded to 91. Its top of
// 108 plus the size of 146 makes the height of 254.
test('three badges lie like cells of a honeycomb', () => {
  expect(honeycomb(3, 375)).toEqual({
    size: 146,
    height: 254,
    cells: [
      { left: 23, top: 0 },
      { left: 158, top: 0 },
      { left: 91, top: 108 },
    ],
  });
});

test('a series tells how long each step took, and guesses the next one from the pace', () => {
  const badge = earned('count', 10);
  const count = { key: 'count' as const, earned: [badge], next: next('count', 50, 30) };
  const steps = (last30: number) => {
    const now = state({ firstDay: '2025-03-01', last30, series: [count] });
    const details = milestoneDetails(en, { kind: 'earned', badge }, now, []);
    return timelineOf(en, details, now).map(({ label, right }) => `${label}: ${right}`);
  };
  // 20 reads are missing. At 15 in 30 days they take about 40 days, which from March 10 leads into
  // April.
  expect(steps(15)).toEqual(['#10: 4 days in · this one', '#50: Around April at this pace']);
  // At the slower pace the step stays listed, but without a guess.
  expect(steps(9)[1]).toBe('#50: ');
});
