import { addDays, localDate, mondayOf } from '@/lib/day';
import { type AnalyticsLog, listLogsForAnalytics } from '@/store/analytics-logs';

import { bookOf, countByDay, type CoverBook, inWindow, sum } from './days';

/** What was read in a week, to be shared as a picture. */
export interface WeekShare {
  which: 'this' | 'last';
  start: string;
  end: string;
  books: CoverBook[];
  days: number;
  reads: number;
  minutes: number;
}

/** The most read first. Of books that were read equally often, the one read first comes first. */
export function booksByFirstRead(logs: AnalyticsLog[]): CoverBook[] {
  const books = new Map<string, { log: AnalyticsLog; count: number }>();
  for (const log of logs) {
    const known = books.get(log.book_id);
    if (known) known.count += 1;
    else books.set(log.book_id, { log, count: 1 });
  }
  return [...books.values()].sort((a, b) => b.count - a.count).map(({ log }) => bookOf(log));
}

/** The readings of this week; those of last week as long as this one has none. */
export function weekShareOf(all: AnalyticsLog[], today = localDate()): WeekShare | null {
  const monday = mondayOf(today);
  const thisWeek = inWindow(all, { start: monday, end: today });
  const start = thisWeek.length > 0 ? monday : addDays(monday, -7);
  const end = addDays(start, 6);
  const logs = thisWeek.length > 0 ? thisWeek : inWindow(all, { start, end });
  if (logs.length === 0) return null;
  return {
    which: thisWeek.length > 0 ? 'this' : 'last',
    start,
    end,
    books: booksByFirstRead(logs),
    days: countByDay(logs).size,
    reads: logs.length,
    minutes: sum(logs.map(({ duration_min }) => duration_min ?? 0)),
  };
}

export const loadWeekShare = async (childId: string | null): Promise<WeekShare | null> =>
  weekShareOf(await listLogsForAnalytics(childId));
