import { type InboxEntry } from '@/capsule';

export type DayName = 'today' | 'yesterday' | 'earlier';

interface DayGroup {
  day: DayName;
  entries: InboxEntry[];
}

/** Counts calendar days, since a day has 23 or 25 hours when the clocks change. */
const midnight = (now: Date, daysAgo: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo).getTime();

/** The feed by days, newest first; a day without entries is left out. */
export function groupByDay(entries: readonly InboxEntry[], now = new Date()): DayGroup[] {
  const dayOf = ({ at }: InboxEntry): DayName =>
    at >= midnight(now, 0) ? 'today' : at >= midnight(now, 1) ? 'yesterday' : 'earlier';
  return (['today', 'yesterday', 'earlier'] as const)
    .map((day) => ({ day, entries: entries.filter((entry) => dayOf(entry) === day) }))
    .filter((group) => group.entries.length > 0);
}

const two = (value: number) => String(value).padStart(2, '0');

export const clockTime = (at: number): string => {
  const date = new Date(at);
  return `${two(date.getHours())}:${two(date.getMinutes())}`;
};
