import { addDays, diffDays, mondayOf } from '@/lib/day';

/** What the app says about a child's reading days: a streak, a new start or the longest streak. */
export type ReadingRhythm =
  | { kind: 'streak'; days: number }
  | { kind: 'back'; week: number; returning: boolean }
  | { kind: 'longest'; days: number };

/** After so many days without a reading, the next one counts as a return. */
const GAP = 2;

interface ReadingDays {
  /**
   * `days` are all days with a reading, `streakDays` only those that count for streaks. Both begin
   * with the earliest.
   */
  days: string[];
  streakDays: string[];
  current: number;
  longest: number;
}

export function rhythmOf(
  { days, streakDays, current, longest }: ReadingDays,
  today: string,
): ReadingRhythm {
  const monday = mondayOf(today);
  const week = days.filter((day) => day >= monday && day <= today).length;
  if (current > 0) {
    const first = addDays(streakDays.at(-1)!, 1 - current);
    const before = streakDays.at(-1 - current);
    const returns = !!before && diffDays(before, first) - 1 >= GAP && first >= monday;
    return returns ? { kind: 'back', week, returning: true } : { kind: 'streak', days: current };
  }
  if (days.length === 0) return { kind: 'streak', days: 0 };
  return week > 0 ? { kind: 'back', week, returning: false } : { kind: 'longest', days: longest };
}
