import { getMyAccess } from '@/api/access';
import { localDate, weekdayMon0 } from '@/lib/day';
import { DEFAULT_GOALS, getGoalsForChild } from '@/store/goals';
import { getWeekLogCount, getWeekMinutes } from '@/store/reading-stats';

/** How far the child has come this week, counted in readings or in minutes. */
export interface WeekProgress {
  unit: 'times' | 'minutes';
  done: number;
  target: number;
  today: number;
}

/** The goal in readings a week, as long as nobody has set one. */
export const DEFAULT_WEEK_TARGET = 7;
const TODAY_MINUTES_CAP = 30;

/** The daily minutes that a child who reads alone aims for; null for a child that is read to. */
export async function soloPlanMinutes(childId: string | null): Promise<number | null> {
  if (!childId) return null;
  const [goals, access] = await Promise.all([getGoalsForChild(childId), getMyAccess()]);
  const readsAlone = access.isChild || goals?.plan_style === 'school';
  return readsAlone ? (goals ?? DEFAULT_GOALS).minutes_per_session : null;
}

export async function weekProgress(childId: string | null): Promise<WeekProgress> {
  const minutes = await soloPlanMinutes(childId);
  const count = minutes === null ? getWeekLogCount : getWeekMinutes;
  const [done, today, goals] = await Promise.all([
    count(childId),
    count(childId, localDate()),
    minutes === null && childId ? getGoalsForChild(childId) : null,
  ]);
  return minutes === null
    ? { unit: 'times', done, today, target: goals?.times_per_week ?? DEFAULT_WEEK_TARGET }
    : { unit: 'minutes', done, today, target: 7 * minutes };
}

/**
 * The minutes to suggest for today: what is left of the week's goal, spread over the days that are
 * left, but at least 5 and at most 30.
 */
export function todayMinutesHint(remaining: number, now = new Date()): number {
  const daysLeft = 7 - weekdayMon0(localDate(now));
  const hint = Math.ceil(remaining / daysLeft / 5) * 5;
  return Math.min(TODAY_MINUTES_CAP, Math.max(5, hint));
}
