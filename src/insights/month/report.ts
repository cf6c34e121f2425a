/*
 * Computes the report of one month from the whole reading history. The month's own logs are cut
 * out first and decide whether there is a report at all; the month before gives the comparison,
 * and the full history tells which books were new and which earlier months have reports.
 * Adjustments come last, since they are worked out from the rest of the report.
 */
import { type EarnedBadge } from '@/milestones/badge';
import { type Child } from '@/store/children';

import { booksByReads, type CountedBook, firstLogs } from '../figures/content';
import { bookOf, countByDay, type CoverBook, type HeatLevel, heatLevel } from '../figures/days';
import { adjustmentsFor, type MonthAdjustment } from './adjustments';
import { type MonthFinding, pickFindings } from './findings';
import {
  dayIn,
  hasReport,
  logsIn,
  monthDays,
  monthOf,
  monthsWithReport,
  moreDaysOf,
  MR_GATE,
  readingDays,
  type ReportMonth,
  shiftMonth,
} from './months';
import { type MonthReportInput } from './report-input';

export interface MonthReport {
  month: string;
  child: Child | null;
  /** There were too few days with a reading to find anything out. */
  low: boolean;
  days: number;
  logs: number;
  books: number;
  /** Read for the first time. */
  freshBooks: CoverBook[];
  /**
   * Null also below ten days, or if the month before had no reading.
   */
  moreDays: number | null;
  calendar: HeatLevel[];
  top: CountedBook[];
  booksRead: CountedBook[];
  /** Sets that were read to their end. */
  sets: EarnedBadge[];
  findings: MonthFinding[];
  adjustments: MonthAdjustment[];
  /**
   * Empty in a low month, while `sets` is filled even then.
   */
  badges: EarnedBadge[];
  /** Earlier months with a report, the newest first. */
  past: ReportMonth[];
  nextMonth: string;
}

const PAST_SHOWN = 6;
/**
 * Looks back three years but keeps the newest six months with a report, so months without one take
 * no place.
 */
const PAST_MONTHS = 36;

/** Null for a month with hardly any reading. */
export function computeMonthReport(input: MonthReportInput, month: string): MonthReport | null {
  const logs = logsIn(input.logs, month);
  if (!hasReport(logs, month)) return null;
  const before = shiftMonth(month, -1);
  const prev = logsIn(input.logs, before);
  const counts = countByDay(logs);
  // Counts days, not readings: twelve readings on nine days still make a low month.
  const low = counts.size < MR_GATE.fullDays;
  const booksRead = booksByReads(logs);
  const badges = input.earned.filter(({ date }) => monthOf(date) === month);
  const report = {
    month,
    child: input.child,
    low,
    days: counts.size,
    logs: logs.length,
    books: booksRead.length,
    freshBooks: [...firstLogs(input.logs, input.knownBefore).values()]
      .filter(({ read_at }) => monthOf(read_at) === month)
      .map(bookOf),
    moreDays: moreDaysOf(counts.size, readingDays(prev)),
    calendar: Array.from({ length: monthDays(month) }, (_, at) =>
      heatLevel(counts.get(dayIn(month, at + 1)) ?? 0),
    ),
    top: booksRead.filter(({ count }) => count > 1).slice(0, 3),
    booksRead,
    sets: badges.filter(({ key }) => key === 'set'),
    findings: low ? [] : pickFindings(input, logs, prev, month),
    badges: low ? [] : badges,
    past: monthsWithReport(input.logs, before, PAST_MONTHS).slice(0, PAST_SHOWN),
    nextMonth: shiftMonth(month, 1),
  };
  return { ...report, adjustments: adjustmentsFor(input, report, logs) };
}
