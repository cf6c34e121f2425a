import { addDays, countsForStreak, diffDays } from '@/lib/day';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { cleanBookId } from '@/store/plan-days';
import { isReadFor, type PlanHistoryEntry } from '@/store/plans';
import { wholeReadings } from '@/store/this-reading';

import {
  bookOf,
  dayOf,
  type EarnedBadge,
  earnedAt,
  type NextTarget,
  type TieredKey,
  TIERS,
} from './badge';

export interface MilestoneSeries {
  key: TieredKey;
  earned: EarnedBadge[];
  next: NextTarget | null;
}

/**
 * The step to aim for: the lowest one above `have` that isn't earned yet, or else the lowest open
 * one.
 */
function nextOf(key: TieredKey, have: number, earned: EarnedBadge[]): NextTarget | null {
  const open = TIERS[key].filter((tier) => !earned.some((badge) => badge.tier === tier));
  const tier = open.find((one) => one > have) ?? open[0];
  if (tier === undefined) return null;
  const before = TIERS[key].findLast((one) => one < tier) ?? 0;
  const progress = (have - before) / Math.max(1, tier - before);
  return {
    key,
    tier,
    have,
    remaining: Math.max(0, tier - have),
    progress: Math.min(1, Math.max(0, progress)),
    book: null,
  };
}

/** The nth of these readings earns the tier n. */
function countedSeries(key: TieredKey, counted: AnalyticsLog[]): MilestoneSeries {
  const earned = TIERS[key]
    .filter((tier) => tier <= counted.length)
    .map((tier) => earnedAt(key, tier, counted[tier - 1]));
  return { key, earned, next: nextOf(key, counted.length, earned) };
}

export const countSeries = (logs: AnalyticsLog[]) => countedSeries('count', logs);

/** `firsts` holds the first reading of each book. */
export const booksSeries = (firsts: AnalyticsLog[]) =>
  countedSeries(
    'books',
    firsts.filter(({ kind }) => kind !== 'set'),
  );

/** The first log of each day, in their order. */
export function daysWith(
  logs: AnalyticsLog[],
  counts: (log: AnalyticsLog) => boolean = () => true,
): Map<string, AnalyticsLog> {
  const days = new Map<string, AnalyticsLog>();
  for (const log of logs) {
    const day = dayOf(log);
    if (!days.has(day) && counts(log)) days.set(day, log);
  }
  return days;
}

/** The days that carry a streak on: a reading written down late doesn't. */
export const streakDaysOf = (logs: AnalyticsLog[]) =>
  daysWith(logs, ({ read_at, logged_at }) => countsForStreak(read_at, logged_at));

interface Runs {
  earned: EarnedBadge[];
  longest: number;
  /** The length of the run that the last mark belongs to. */
  last: number;
}

/** Finds days or months in a row. Each mark stands for one day or month with a reading. */
function runsOf(
  key: TieredKey,
  marks: [string, AnalyticsLog][],
  follows: (before: string, mark: string) => boolean,
): Runs {
  const earned: EarnedBadge[] = [];
  let run = 0;
  let longest = 0;
  marks.forEach(([mark, log], at) => {
    run = at > 0 && follows(marks[at - 1][0], mark) ? run + 1 : 1;
    if (run > longest && TIERS[key].includes(run)) earned.push(earnedAt(key, run, log));
    longest = Math.max(longest, run);
  });
  return { earned, longest, last: run };
}

interface Streak {
  series: MilestoneSeries;
  longest: number;
  /** 0 once a whole day has passed without a reading. */
  current: number;
}

export function streakSeries(days: Map<string, AnalyticsLog>, today: string): Streak {
  const marks = [...days];
  const runs = runsOf('streak', marks, (before, day) => addDays(before, 1) === day);
  const newest = marks.at(-1)?.[0];
  const current = newest && diffDays(newest, today) <= 1 ? runs.last : 0;
  const { earned, longest } = runs;
  const next = nextOf('streak', current, earned);
  return { series: { key: 'streak', earned, next }, longest, current };
}

const monthNumber = (day: string): number => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7));

export function monthsSeries(days: Map<string, AnalyticsLog>, today: string): MilestoneSeries {
  const months = new Map<string, AnalyticsLog>();
  for (const [day, log] of days) {
    const month = day.slice(0, 7);
    if (!months.has(month)) months.set(month, log);
  }
  const marks = [...months];
  const { earned, last } = runsOf(
    'months',
    marks,
    (before, month) => monthNumber(month) - monthNumber(before) === 1,
  );
  const newest = marks.at(-1)?.[0];
  const current = newest && monthNumber(today) - monthNumber(newest) <= 1 ? last : 0;
  return { key: 'months', earned, next: nextOf('months', current, earned) };
}

/** The reading that completed the plan before the next one was made, if every book was read. */
function completedBy(
  plan: PlanHistoryEntry,
  next: PlanHistoryEntry | undefined,
  byBook: Map<string, AnalyticsLog[]>,
): AnalyticsLog | null {
  const planned = plan.plan.days.flatMap((day) => (Array.isArray(day?.books) ? day.books : []));
  const ids = new Set(
    planned.flatMap((book) =>
      book?.book_id && typeof book.book_id === 'string' ? cleanBookId(book.book_id) : [],
    ),
  );
  let latest: AnalyticsLog | null = null;
  for (const id of ids) {
    const read = byBook.get(id)?.find((log) => isReadFor(plan, next, log.read_at));
    if (!read) return null;
    if (!latest || read.read_at > latest.read_at) latest = read;
  }
  return latest;
}

export function planSeries(
  plans: PlanHistoryEntry[],
  byBook: Map<string, AnalyticsLog[]>,
): MilestoneSeries {
  const completing = plans
    .flatMap((plan, at) => completedBy(plan, plans[at + 1], byBook) ?? [])
    .sort(byReadTime);
  const series = countedSeries('plan', completing);
  return plans.length > 0 ? series : { ...series, next: null };
}

export const byReadTime = (a: AnalyticsLog, b: AnalyticsLog): number =>
  a.read_at < b.read_at ? -1 : Number(a.read_at > b.read_at);

/** A next step is offered for a book that a child clearly loves and has almost read often enough. */
const LOVED_FROM = 3;
const ALMOST = 2;

/** Whether the child has lost interest in a book, as it or a parent said last. */
export const isDisliked = (logs: AnalyticsLog[]): boolean =>
  logs.findLast(({ reaction }) => reaction)?.reaction === 'not_interested';

export function rereadSeries(byBook: Map<string, AnalyticsLog[]>): MilestoneSeries {
  const earned: EarnedBadge[] = [];
  let next: NextTarget | null = null;
  for (const [id, all] of byBook) {
    const logs = wholeReadings(all);
    const have = logs.length;
    if (have < LOVED_FROM || logs[0].kind === 'set') continue;
    for (const tier of TIERS.reread) {
      const log = logs[tier - 1];
      if (log)
        earned.push(
          earnedAt('reread', tier, log, { id: `reread-${tier}:${id}`, book: bookOf(log) }),
        );
    }
    const tier = TIERS.reread.find((one) => one > have);
    if (tier === undefined || tier - have > ALMOST || isDisliked(all)) continue;
    const remaining = tier - have;
    const isNearer =
      !next || remaining < next.remaining || (remaining === next.remaining && have > next.have);
    if (!isNearer) continue;
    const before = TIERS.reread.findLast((one) => one < tier) ?? 0;
    const progress = (have - before) / (tier - before);
    next = { key: 'reread', tier, have, remaining, progress, book: bookOf(logs.at(-1)!) };
  }
  earned.sort((a, b) => byReadTime(a.log, b.log));
  return { key: 'reread', earned, next };
}
