import { localDate, parseDay, weekdayMon0 } from '@/lib/day';
import { addTo } from '@/lib/groups';
import { type AnalyticsLog } from '@/store/analytics-logs';

import { countByDay } from '../figures/days';

/** How much reading the parts of a month's report need. With less, a part is left out. */
export const MR_GATE = {
  reportLogs: 4,
  fullDays: 10,
  slotSessions: 15,
  weekendLogs: 15,
  durationLogs: 10,
  abilityLogs: 20,
  freshBooks: 15,
  englishBooks: 3,
  genreBooks: 4,
  ageBooks: 10,
  readerLogs: 5,
  authorReread: 5,
};

/** For this many days of a month, the report of the month before is news. */
export const ENTRY_DAYS = 7;

/** Months are texts, `YYYY-MM`. */
export function shiftMonth(month: string, by: number): string {
  const [year, number] = month.split('-').map(Number);
  const count = year * 12 + number - 1 + by;
  return `${Math.floor(count / 12)}-${String((count % 12) + 1).padStart(2, '0')}`;
}

export function monthDays(month: string): number {
  const [year, number] = month.split('-').map(Number);
  return new Date(Date.UTC(year, number, 0)).getUTCDate();
}

export const monthOf = (day: string): string => day.slice(0, 7);

export const dayIn = (month: string, date: number): string =>
  `${month}-${String(date).padStart(2, '0')}`;

/** The month's last day. A report tells how old the child was then. */
export const monthEnd = (month: string): Date => parseDay(dayIn(month, monthDays(month)));

export const latestReportMonth = (today = localDate()): string => shiftMonth(monthOf(today), -1);

export const logsIn = (logs: AnalyticsLog[], month: string): AnalyticsLog[] =>
  logs.filter((log) => monthOf(log.read_at) === month);

export const hasReport = (logs: AnalyticsLog[], month: string): boolean =>
  logsIn(logs, month).length >= MR_GATE.reportLogs;

/** The empty places before the first day, in weeks that begin on Monday. */
export const monthLeadBlanks = (month: string): number => weekdayMon0(dayIn(month, 1));

export interface ReportMonth {
  month: string;
  days: number;
}

/** Of the `count` months up to `newest`, those that have a report, the newest first. */
export function monthsWithReport(
  logs: AnalyticsLog[],
  newest: string,
  count: number,
): ReportMonth[] {
  const byMonth = new Map<string, AnalyticsLog[]>();
  for (const log of logs) addTo(byMonth, monthOf(log.read_at), log);
  return Array.from({ length: count }, (_, at) => shiftMonth(newest, -at)).flatMap((month) => {
    const own = byMonth.get(month) ?? [];
    return hasReport(own, month) ? { month, days: readingDays(own) } : [];
  });
}

export const readingDays = (logs: AnalyticsLog[]): number => countByDay(logs).size;

/**
 * How many more days with a reading than in the month before; null if there weren't more, or too
 * few for a comparison.
 */
export function moreDaysOf(days: number, before: number): number | null {
  return days >= MR_GATE.fullDays && before > 0 && days > before ? days - before : null;
}
