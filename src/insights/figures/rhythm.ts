/*
 * Works out when and how steadily a child reads: the calendar with its longest run, the times of
 * day, how much of the plans was done, and the minutes per reading. The functions are independent
 * of each other and share no state; each takes logs and gives plain figures, and the three cards
 * give null below their limits in `GATE`. Days are handled as text with the year first, so
 * comparing or sorting them as strings also puts them in order of time.
 */
import { addDays, diffDays, mondayOf } from '@/lib/day';
import { addTo } from '@/lib/groups';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { cleanBookId } from '@/store/plan-days';
import { isReadFor, type PlanHistoryEntry } from '@/store/plans';

import {
  dayOf,
  type HeatLevel,
  heatLevel,
  type InsightsWindow,
  meanMinutes,
  readingSlots,
  weeksBetween,
} from './days';
import { GATE, SLOT_KEYS, type SlotKey } from './limits';

/**
 * Caps just the weeks that are drawn; the days read and the longest run are still counted over the
 * whole window.
 */
const CALENDAR_MAX_WEEKS = 53;
const TREND_WEEKS = 12;

export interface CalendarFigures {
  /** Monday to Sunday; null outside the window. */
  weeks: ({ date: string; level: HeatLevel } | null)[][];
  daysRead: number;
  daysTotal: number;
  /** The longest run of days with a reading. If several are as long, the latest. */
  longest: { days: number; end: string } | null;
}

export function calendarOf(counts: Map<string, number>, window: InsightsWindow): CalendarFigures {
  const { start, end, days } = window;
  let daysRead = 0;
  let run = 0;
  let longest: CalendarFigures['longest'] = null;
  for (let at = 0; at < days; at++) {
    const day = addDays(start, at);
    // A day without a reading sets the run back to 0. With readings on days 1 to 3 and 5 to 7, the
    // run reaches 3 twice.
    run = counts.has(day) ? run + 1 : 0;
    if (run === 0) continue;
    daysRead += 1;
    // With `>=`, a later run of the same length wins: in that example `longest` ends on day 7, not
    // on day 3.
    if (run >= (longest?.days ?? 0)) longest = { days: run, end: day };
  }
  const weeks = weeksBetween(start, end, CALENDAR_MAX_WEEKS).map((monday) =>
    Array.from({ length: 7 }, (_, at) => {
      const date = addDays(monday, at);
      // The first and last week are filled up with null, so each week keeps seven places and the
      // weekdays stay in line.
      return date < start || date > end ? null : { date, level: heatLevel(counts.get(date) ?? 0) };
    }),
  );
  return { weeks, daysRead, daysTotal: days, longest };
}

export interface TimeFigures {
  slots: { key: SlotKey; share: number }[];
  top: SlotKey;
  topShare: number;
  avgMinutes: number | null;
}

export function timeCard(logs: AnalyticsLog[]): TimeFigures | null {
  const sessions = readingSlots(logs);
  if (sessions.length < GATE.timeSessions) return null;
  const slots = SLOT_KEYS.map((key) => ({
    key,
    share: sessions.filter((slot) => slot === key).length / sessions.length,
  }));
  // With the strict `>`, the earlier slot of `SLOT_KEYS` wins a tie: 5 of 10 sessions in the
  // evening and 5 at bedtime give the evening with a share of 0.5.
  const top = slots.reduce((best, slot) => (slot.share > best.share ? slot : best));
  return { slots, top: top.key, topShare: top.share, avgMinutes: meanMinutes(logs) };
}

export interface PlanFigures {
  planned: number;
  done: number;
}

function timesByBook(logs: AnalyticsLog[]): Map<string, string[]> {
  const times = new Map<string, string[]>();
  for (const log of logs) addTo(times, log.book_id, log.read_at);
  return times;
}

/** Each plan holds until the next one is made; today isn't over yet and never counts. */
export function planCard(
  plans: PlanHistoryEntry[],
  logs: AnalyticsLog[],
  { start, end }: InsightsWindow,
): PlanFigures | null {
  // Made from the logs as they are passed in, not cut to the window; whether a reading counts for
  // a plan is left to `isReadFor`.
  const read = timesByBook(logs);
  const counted: string[] = [];
  let planned = 0;
  let done = 0;
  plans.forEach((entry, at) => {
    const { created_at, plan } = entry;
    const next = plans.at(at + 1);
    // The latest plan has no successor. '~' sorts after any digit, so no day is ever on or after
    // it and the plan stays open.
    const replaced = next?.created_at.slice(0, 10) ?? '~';
    const isRead = (readAt: string) => isReadFor(entry, next, readAt);
    if (!Array.isArray(plan.days)) return;
    plan.days.forEach((planDay, offset) => {
      const day = addDays(created_at, offset);
      // A plan's days end where the next plan begins, so of two plans made on the same day the
      // first adds nothing. `day >= end` leaves out the last day of the window.
      if (day >= replaced || day < start || day >= end || !Array.isArray(planDay?.books)) return;
      // A book listed twice on one day counts once. Planned on two days, it counts twice, and as
      // `isRead` doesn't look at the day, one reading can complete both.
      const ids = new Set(
        planDay.books.flatMap((book) => (book?.book_id ? cleanBookId(book.book_id) : [])),
      );
      counted.push(day);
      planned += ids.size;
      for (const id of ids) if (read.get(id)?.some(isRead)) done += 1;
    });
  });
  if (planned < GATE.planScheduled) return null;
  // There is at least one day here, since `planned` has passed its limit. Plans may overlap in the
  // order of days, hence the sort.
  counted.sort();
  // Both ends count: from the 1st to the 14th is a difference of 13 and a span of 14, which is
  // just enough.
  const span = diffDays(counted[0], counted.at(-1)!) + 1;
  return span < GATE.planSpanDays ? null : { planned, done };
}

export interface DurationFigures {
  avg: number;
  /**
   * The average minutes of each week up to this one, oldest first; null for a week without any. The
   * whole list is null if there is too little for a trend.
   */
  weekly: (number | null)[] | null;
}

export function durationCard(logs: AnalyticsLog[], end: string): DurationFigures | null {
  const timed = logs.filter(({ duration_min }) => duration_min !== null);
  if (timed.length < GATE.durationAvg) return null;
  const avg = meanMinutes(timed)!;
  // With years of logs, finding the week of each one takes too long. So they are grouped by day
  // first.
  const days = new Map<string, AnalyticsLog[]>();
  for (const log of timed) addTo(days, dayOf(log), log);
  const weeks = new Map<string, AnalyticsLog[]>();
  for (const [day, read] of days) {
    const monday = mondayOf(day);
    for (const log of read) addTo(weeks, monday, log);
  }
  // Needs both enough logs and enough different weeks, so many readings within a few days give an
  // average but no trend.
  if (timed.length < GATE.durationTrendLogs || weeks.size < GATE.durationTrendWeeks)
    return { avg, weekly: null };
  // Runs from 11 weeks ago to the week of `end`: place 0 is 7 * (0 + 1 - 12) = -77 days from this
  // Monday, place 11 is 0 days.
  const weekly = Array.from({ length: TREND_WEEKS }, (_, at) =>
    meanMinutes(weeks.get(addDays(mondayOf(end), 7 * (at + 1 - TREND_WEEKS))) ?? []),
  );
  const first = weekly.findIndex((minutes) => minutes !== null);
  // Drops the empty weeks before the first one with minutes, but keeps gaps after it as null. If
  // all timed logs are older than the 12 weeks, the list is empty rather than null.
  return { avg, weekly: first < 0 ? [] : weekly.slice(first) };
}
