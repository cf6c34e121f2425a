import { isGenreKey } from '@/constants/genres';
import { addDays, diffDays, parseDay } from '@/lib/day';
import { type BookInProgress } from '@/store/reading-now';
import { type UiStrings } from '@/strings';

type School = UiStrings['planPage']['school'];

export const modeText = (mode: BookInProgress['mode'], t: School): string | null =>
  mode === 'solo' ? t.modeSolo : mode === 'together' ? t.modeTogether : null;

/** How long ago, by the calendar. */
export function dayText(lastRead: string, t: School, today: string): string {
  const days = Math.max(0, diffDays(lastRead.slice(0, 10), today));
  return days === 0 ? t.today : days === 1 ? t.yesterday : t.daysAgo(days);
}

/**
 * When the child will have finished the book at this pace; null when that is unknown or more than
 * 60 days off.
 */
export function etaText(daysLeft: number | null, t: School, today: string): string | null {
  if (daysLeft === null || daysLeft > 60) return null;
  if (daysLeft <= 0) return t.etaToday;
  return daysLeft < 7
    ? t.etaWeekday(parseDay(addDays(today, daysLeft)).getDay())
    : t.etaDays(daysLeft);
}

export const genreLabel =
  ({ genresShort }: UiStrings) =>
  (genre: string): string =>
    isGenreKey(genre) ? genresShort[genre] : genre;
