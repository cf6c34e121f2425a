import { childAgeKnown } from '@/api/current-child';
import { type AbilityKey } from '@/constants/abilities';
import { addDays, diffDays, mondayOf } from '@/lib/day';
import { countsAsUnread } from '@/lib/text-form';
import { isDisliked } from '@/milestones/series';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { wholeReadings } from '@/store/this-reading';

import { booksByReads, type CountedBook, coverOf, gapBooks, isGap } from '../figures/content';
import { type CoverBook, dayOf, sum } from '../figures/days';
import { monthAbilities } from './findings';
import { dayIn, MR_GATE, shiftMonth } from './months';
import { type MonthReportInput } from './report-input';

/** A change to the next plan that the month suggests. */
export type MonthAdjustment =
  | { id: 'top'; lever: 'picks'; books: CountedBook[] }
  | { id: 'gap'; lever: 'picks'; ability: AbilityKey; books: CoverBook[]; allFit: boolean }
  | {
      id: 'author';
      lever: 'picks';
      title: string;
      times: number;
      author: string;
      books: CoverBook[];
    }
  | {
      id: 'goal';
      lever: 'goal';
      unit: 'times' | 'minutes';
      target: number;
      avg: number;
      suggest: number;
      weeks: number;
      hitWeeks: number;
    };

export type AdjustmentOf<K extends MonthAdjustment['id']> = Extract<MonthAdjustment, { id: K }>;

const MOST_BOOKS = 4;

function favourites({ shelf, logs }: MonthReportInput, read: CountedBook[]): MonthAdjustment[] {
  const atHome = new Set(shelf.map(({ id }) => id));
  const logsOf = (id: string) => logs.filter(({ book_id }) => book_id === id);
  const books = read
    .filter(({ book_id }) => atHome.has(book_id) && !isDisliked(logsOf(book_id)))
    .slice(0, MOST_BOOKS);
  return books.length > 0 ? [{ id: 'top', lever: 'picks', books }] : [];
}

function forWeakest(
  { child, shelf, shelfScores }: MonthReportInput,
  read: ReadonlySet<string>,
  logs: AnalyticsLog[],
): MonthAdjustment[] {
  const low = monthAbilities(logs, MR_GATE.abilityLogs)?.low;
  if (!low || !isGap(low.share)) return [];
  const hasAge = childAgeKnown(child);
  const books = gapBooks(low.key, shelf, shelfScores, read, child).slice(0, MOST_BOOKS);
  if (books.length === 0) return [];
  return [
    {
      id: 'gap',
      lever: 'picks',
      ability: low.key,
      books: books.map(coverOf),
      allFit: hasAge && books.every(({ listen_age }) => listen_age),
    },
  ];
}

function bySameAuthor(
  { shelf }: MonthReportInput,
  read: ReadonlySet<string>,
  logs: AnalyticsLog[],
): MonthAdjustment[] {
  const [top] = booksByReads(wholeReadings(logs));
  const author = logs.find(({ book_id }) => book_id === top?.book_id)?.author?.trim();
  if (!top || top.count < MR_GATE.authorReread || !author) return [];
  const books = shelf
    .filter((book) => book.kind !== 'set' && countsAsUnread(book, read.has(book.id)))
    .filter((book) => book.author?.trim() === author)
    .slice(0, MOST_BOOKS);
  if (books.length === 0) return [];
  const { title, count: times } = top;
  return [{ id: 'author', lever: 'picks', title, times, author, books: books.map(coverOf) }];
}

const LEAST_WEEKS = 3;
/**
 * This many days in a row without a reading are a pause. It doesn't count against a goal, since no
 * smaller goal would have filled it either.
 */
const PAUSE_DAYS = 14;

/**
 * The day of the first reading ever, or of the first one after the last pause. If that pause isn't
 * over yet, this returns `end`.
 */
function begunOn(logs: AnalyticsLog[], end: string): string {
  const days = logs.map(dayOf).filter((day) => day < end);
  return [...days, end].reduce((begun, day, at, all) =>
    diffDays(all[at - 1], day) > PAUSE_DAYS ? day : begun,
  );
}

/** For each whole week from `from` on: how many readings there were, or how many minutes a day. */
function weekValues(logs: AnalyticsLog[], from: string, end: string, inMinutes: boolean): number[] {
  const values: number[] = [];
  let monday = mondayOf(addDays(from, 6));
  for (; addDays(monday, 7) <= end; monday = addDays(monday, 7)) {
    const own = logs.filter((log) => mondayOf(dayOf(log)) === monday);
    const minutes = sum(own.map(({ duration_min }) => duration_min ?? 0));
    values.push(inMinutes ? minutes / 7 : own.length);
  }
  return values;
}

/**
 * Suggests a lower goal if the present one was far out of reach: the highest one that all weeks but
 * one have met.
 */
function nearerGoal(
  { logs: allLogs, dayMinutes, weekTarget }: MonthReportInput,
  logs: AnalyticsLog[],
  month: string,
): MonthAdjustment[] {
  const inMinutes = dayMinutes !== null;
  const target = dayMinutes ?? weekTarget;
  const step = inMinutes ? 5 : 1;
  const [first, end] = [dayIn(month, 1), dayIn(shiftMonth(month, 1), 1)];
  const begun = begunOn(allLogs, end);
  const values = weekValues(logs, begun > first ? begun : first, end, inMinutes);
  const avg = sum(values) / values.length;
  if (values.length < LEAST_WEEKS || target <= step || avg >= 0.8 * target) return [];
  const weeksAt = (level: number) => values.filter((value) => value >= level).length;
  let suggest = target - step;
  while (suggest > step && weeksAt(suggest) < values.length - 1) suggest -= step;
  suggest = Math.max(step, suggest);
  return [
    {
      id: 'goal',
      lever: 'goal',
      unit: inMinutes ? 'minutes' : 'times',
      target,
      avg,
      suggest,
      weeks: values.length,
      hitWeeks: weeksAt(suggest),
    },
  ];
}

/** What was read in a month. */
interface ReadBooks {
  month: string;
  /** There were too few days with a reading to find anything out. */
  low: boolean;
  booksRead: CountedBook[];
}

export function adjustmentsFor(
  input: MonthReportInput,
  { low, booksRead, month }: ReadBooks,
  logs: AnalyticsLog[],
): MonthAdjustment[] {
  if (low) return favourites(input, booksRead);
  const read = new Set(input.logs.map(({ book_id }) => book_id));
  return [
    ...forWeakest(input, read, logs),
    ...bySameAuthor(input, read, logs),
    ...nearerGoal(input, logs, month),
  ];
}
