/*
 * Loads the readings of the children and turns them into figures that can be set side by side.
 * Loading puts the current child first, and the per-child lists of a report keep the order of the
 * members passed in, so callers can match them by index. Loading and computing are separate:
 * `computeCompare` works only on its input and the last day, and can be run again for other picks
 * or ranges. Where a figure has too little behind it the result is null, which is distinct from 0.
 */
import { ageFit } from '@/api/current-child';
import { ageMonthsAt, localDate, mondayOf } from '@/lib/day';
import { homeShelf } from '@/milestones/home-shelf';
import { type AnalyticsLog, listLogsForAnalytics } from '@/store/analytics-logs';
import { type Child, listChildren } from '@/store/children';
import { listPlanHistory, type PlanHistoryEntry } from '@/store/plans';
import { getReadBeforeIds } from '@/store/read-books';
import { type ShelfBook } from '@/store/shelf-books';
import { notForKids } from '@/lib/text-form';

import { coverOf, kidsShelf, langMix, usageCard } from './content';
import {
  analyticsUnlocked,
  byText,
  countByDay,
  type CoverBook,
  inWindow,
  type InsightsWindow,
  meanMinutes,
  weeksBetween,
  windowOf,
} from './days';
import { GATE, type RangeKey } from './limits';
import { readIds } from './report';
import { planCard } from './rhythm';

/** One of the children that are compared. */
export interface CompareMember {
  child: Child;
  /** Oldest first. */
  logs: AnalyticsLog[];
  /**
   * Empty when the members were loaded without plans.
   */
  plans: PlanHistoryEntry[];
}

export interface CompareInput {
  members: CompareMember[];
  shelf: ShelfBook[];
  readBefore: Set<string>;
}

const ageOf = ({ birthday }: Child) => ageMonthsAt(birthday);

/** The current child first, then those nearest to it in age. */
function besideEachOther(children: readonly Child[], currentId: string | null): Child[] {
  const current = children.find(({ id }) => id === currentId);
  // Null when there is no current child or its age is unknown. The other children are then ordered
  // by age alone.
  const own = current ? ageOf(current) : null;
  // The current child gets -1 to stay ahead of a twin at distance 0. Unknown ages get a huge but
  // finite number, because subtracting Infinity from Infinity would give NaN and spoil the sort.
  const distance = (child: Child) => {
    const age = ageOf(child);
    if (child === current) return -1;
    return age === null || own === null ? Number.MAX_VALUE : Math.abs(age - own);
  };
  // Sorts a copy, with the older child first at equal distance. If the current child is 60 months
  // old and the others 36, 84 and 70, the order is 60, 70, 84, 36.
  return [...children].sort(
    (a, b) => distance(a) - distance(b) || (ageOf(b) ?? -1) - (ageOf(a) ?? -1),
  );
}

export async function loadMembers(
  currentId: string | null,
  withPlans: boolean,
): Promise<CompareMember[]> {
  const children = besideEachOther(await listChildren(), currentId);
  // `Promise.all` keeps the order of the children, whichever of them finishes loading first.
  return Promise.all(
    children.map(async (child) => ({
      child,
      logs: await listLogsForAnalytics(child.id),
      plans: withPlans ? await listPlanHistory(child.id) : [],
    })),
  );
}

export async function loadCompareInput(currentId: string | null): Promise<CompareInput> {
  const [members, shelf, readBefore] = await Promise.all([
    loadMembers(currentId, true),
    homeShelf(),
    getReadBeforeIds(),
  ]);
  return { members, shelf, readBefore };
}

const withLogs = (members: CompareMember[]) => members.filter(({ logs }) => logs.length > 0);

/**
 * Two children need at least one reading each, but it is enough if one child of the family passes
 * `analyticsUnlocked`.
 */
export const compareAvailable = (members: CompareMember[]): boolean =>
  withLogs(members).length >= 2 && members.some(({ logs }) => analyticsUnlocked(logs));

/**
 * Takes the first children in the given order, so the current one leads if it has readings; a
 * child without any is passed over.
 */
export const defaultPicks = (members: CompareMember[]): string[] =>
  withLogs(members)
    .slice(0, GATE.compareMax)
    .map(({ child }) => child.id);

/** The readings of all these children, oldest first. */
export const allLogs = (members: CompareMember[]): AnalyticsLog[] =>
  members.flatMap(({ logs }) => logs).sort((a, b) => byText(a.read_at, b.read_at));

export type CompareReport = NonNullable<ReturnType<typeof computeCompare>>;

/**
 * The figures of a comparison. Those that each child has for itself are lists in the order of
 * `members`.
 */
export function computeCompare(
  { members, shelf, readBefore }: CompareInput,
  range: RangeKey,
  end: string = localDate(),
) {
  // The unclipped readings of all members are needed twice: to find the window of the range, and
  // to tell which books were ever read.
  const all = allLogs(members);
  const window = members.length < 2 ? null : windowOf(range, all, end);
  if (!window) return null;
  // Clipped once here, so that the figures built from `own` cover the same days.
  const own = members.map(({ logs }) => inWindow(logs, window));
  return {
    window,
    weekly: weeklyCounts(own, window),
    daysRead: own.map((logs) => countByDay(logs).size),
    avgMinutes: own.map(meanMinutes),
    planRate: members.map(({ plans, logs }) => {
      // `planCard` gets all readings along with the window, not the clipped ones. A null plan
      // passes through as null, so having no plan doesn't look like a rate of 0.
      const plan = planCard(plans, logs, window);
      return plan && plan.done / plan.planned;
    }),
    soloShare: own.map(soloShare),
    lang: langMix(own.flat()),
    usage: usageCard(kidsShelf(shelf, readIds(all, readBefore)), null),
    handDown: handDownCards(members, shelf),
  };
}

function weeklyCounts(own: AnalyticsLog[][], { start, end }: InsightsWindow): number[][] {
  const weeks = weeksBetween(start, end, GATE.compareMaxWeeks);
  return own.map((logs) => {
    // Starting each week at 0 keeps weeks without readings in the chart and makes the lists of all
    // children equally long.
    const counts = new Map(weeks.map((monday) => [monday, 0]));
    for (const [day, count] of countByDay(logs)) {
      const monday = mondayOf(day);
      // Days outside the listed weeks are skipped, as `weeksBetween` is given a maximum. Three
      // readings on a Wednesday and one on the Sunday after it add up to 4 under the same Monday.
      if (counts.has(monday)) counts.set(monday, counts.get(monday)! + count);
    }
    // A map keeps the order in which keys were first added, so the counts follow the order of the
    // weeks.
    return [...counts.values()];
  });
}

function soloShare(logs: AnalyticsLog[]): number | null {
  // Readings without a mode count neither for nor against: 3 solo among 10 known ones give 0.3,
  // even if 5 more have no mode.
  const known = logs.filter(({ mode }) => mode);
  if (known.length < GATE.pctMinSamples) return null;
  return known.filter(({ mode }) => mode === 'solo').length / known.length;
}

/** Books that older children have read and that suit a younger one now. */
export interface HandDownSuggestion {
  /**
   * Only those who have read at least one of the suggested books.
   */
  olders: Child[];
  younger: Child;
  books: CoverBook[];
}

export function handDownCards(members: CompareMember[], shelf: ShelfBook[]): HandDownSuggestion[] {
  // Children of unknown age drop out, as no gap can be worked out for them. The rest go from
  // oldest to youngest, which also sets the order of the suggestions.
  const byAge = members
    .flatMap((member) => ({ ...member, age: ageOf(member.child) }))
    .filter((member): member is typeof member & { age: number } => member.age !== null)
    .sort((a, b) => b.age - a.age);
  const onShelf = new Map(shelf.map((book) => [book.id, book]));
  return byAge.flatMap(({ child: younger, age, logs }) => {
    // The gap is inclusive. As long as it is above 0, it also rules out the child itself and its
    // twins.
    const olders = byAge.filter(
      (other) => other.age - age >= GATE.handDownGapMonths && other.logs.length > 0,
    );
    // For each book, the different older children who have read it and the number of readings in
    // total.
    const readers = new Map<string, { who: Set<Child>; times: number }>();
    for (const older of olders)
      for (const { book_id } of older.logs) {
        // `add` changes the set and returns it, so the same set is carried along. A child who read
        // a book three times and another who read it once give 2 readers and 4 times.
        const of = readers.get(book_id) ?? { who: new Set(), times: 0 };
        readers.set(book_id, { who: of.who.add(older.child), times: of.times + 1 });
      }
    const known = new Set(logs.map(({ book_id }) => book_id));
    // Also turns down undefined, which the lookup gives for books that are not on the shelf. Books
    // that the younger child has read at any time are left out too.
    const suits = (book: ShelfBook | undefined): book is ShelfBook =>
      !!book?.listen_age &&
      !known.has(book.id) &&
      !notForKids(book.audience) &&
      ageFit(younger, book.listen_age.min, book.listen_age.max) === 'fit';
    // More readers count before more readings: a book read once by each of two children comes
    // before one that a single child read nine times. Filtering last keeps that order.
    const books = [...readers]
      .sort(([, a], [, b]) => b.who.size - a.who.size || b.times - a.times)
      .map(([id]) => onShelf.get(id))
      .filter(suits);
    // With too few books, the empty list makes `flatMap` leave this child out entirely.
    if (books.length < GATE.handDownBooks) return [];
    // The lookup can't fail, because the ids of `books` were taken from the keys of `readers`.
    const hasRead = ({ child }: CompareMember) =>
      books.some(({ id }) => readers.get(id)!.who.has(child));
    return {
      olders: olders.filter(hasRead).map(({ child }) => child),
      younger,
      books: books.map(coverOf),
    };
  });
}
