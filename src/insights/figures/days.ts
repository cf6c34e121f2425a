import { addDays, diffDays, mondayOf } from '@/lib/day';
import { dayOf } from '@/milestones/badge';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { SAME_SITTING_MS } from '@/store/this-reading';

import { GATE, RANGE_DAYS, type RangeKey, type SlotKey } from './limits';

export { bookOf, dayOf } from '@/milestones/badge';

/** What a cover shows and leads to. */
export interface CoverBook {
  book_id: string;
  title: string;
  cover_url: string | null;
}

/** The period that the figures are about. Both `start` and `end` belong to it. */
export interface InsightsWindow {
  start: string;
  end: string;
  days: number;
}

export type HeatLevel = 0 | 1 | 2 | 3;

export const heatLevel = (logs: number): HeatLevel => Math.min(3, logs) as HeatLevel;

export function countByDay(logs: AnalyticsLog[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const log of logs) {
    const day = dayOf(log);
    counts.set(day, (counts.get(day) ?? 0) + 1);
  }
  return counts;
}

type Days = Pick<InsightsWindow, 'start' | 'end'>;

export const inWindow = (logs: AnalyticsLog[], { start, end }: Days): AnalyticsLog[] =>
  logs.filter((log) => {
    const day = dayOf(log);
    return day >= start && day <= end;
  });

/** The period of a range, up to `end`. It never begins before the first reading. */
export function windowOf(
  range: RangeKey,
  logs: AnalyticsLog[],
  end: string,
): InsightsWindow | null {
  if (logs.length === 0) return null;
  const first = dayOf(logs[0]);
  const earliest = range === 'all' ? first : addDays(end, 1 - RANGE_DAYS[range]);
  const start = earliest > first ? earliest : first;
  return start > end ? null : { start, end, days: diffDays(start, end) + 1 };
}

/**
 * The Mondays of the weeks from `start` to `end`. If there are too many, only the latest are left.
 */
export function weeksBetween(start: string, end: string, most: number): string[] {
  const last = mondayOf(end);
  const count = Math.min(most, diffDays(mondayOf(start), last) / 7 + 1);
  return Array.from({ length: count }, (_, at) => addDays(last, 7 * (at + 1 - count)));
}

/** The last 15 days, for the small calendar that leads to the insights. */
export function recentLevels(logs: AnalyticsLog[], today: string): HeatLevel[] {
  const counts = countByDay(logs);
  return Array.from({ length: 15 }, (_, at) => heatLevel(counts.get(addDays(today, at - 14)) ?? 0));
}

/** Enough readings, over enough days, to say something about a child. */
export const analyticsUnlocked = (logs: AnalyticsLog[]): boolean =>
  logs.length >= GATE.entryLogs &&
  diffDays(dayOf(logs[0]), dayOf(logs.at(-1)!)) >= GATE.entrySpanDays;

export function slotOf(hour: number): SlotKey {
  if (hour >= 5 && hour < 11) return 'morning';
  if (hour >= 11 && hour < 17) return 'afternoon';
  return hour >= 17 && hour < 20 ? 'evening' : 'bedtime';
}

/**
 * The times of day at which readings began. A log within half an hour of the one before belongs to
 * the same reading. Midnight means that only the day is known.
 */
export function readingSlots(logs: AnalyticsLog[]): SlotKey[] {
  const slots: SlotKey[] = [];
  let before = -Infinity;
  for (const { read_at } of logs) {
    if (read_at.length < 19 || read_at.slice(11, 19) === '00:00:00') continue;
    const at = new Date(`${read_at.slice(0, 10)}T${read_at.slice(11, 19)}`).getTime();
    if (Number.isNaN(at)) continue;
    if (at - before > SAME_SITTING_MS) slots.push(slotOf(Number(read_at.slice(11, 13))));
    before = at;
  }
  return slots;
}

/** Compares texts for `sort`. Days and times are texts, too. */
export const byText = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

export const sum = (numbers: number[]): number => numbers.reduce((total, one) => total + one, 0);

/** The average of the readings whose minutes are known; null if there are none. */
export function meanMinutes(logs: AnalyticsLog[]): number | null {
  const minutes = logs.flatMap(({ duration_min }) => duration_min ?? []);
  return minutes.length > 0 ? sum(minutes) / minutes.length : null;
}

export const bookCount = (logs: AnalyticsLog[]): number =>
  new Set(logs.map(({ book_id }) => book_id)).size;
