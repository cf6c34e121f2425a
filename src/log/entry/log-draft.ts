import { addDays, localDate, localDateTime, parseDay, yesterday } from '@/lib/day';
import { wholeNumber } from '@/lib/whole-number';
import { type ReadingMode } from '@/store/reading-logs';
import { type UiStrings } from '@/strings';

/** A reading as it is typed in; nothing in it is required. */
export interface LogDraft {
  minutes: number | null;
  page_no: number | null;
  mode: ReadingMode | null;
  /** Null for a reading that was just now. */
  at: Date | null;
}

export const EMPTY_DRAFT: LogDraft = { minutes: null, page_no: null, mode: null, at: null };

export const DURATION_PRESETS = [5, 10, 15, 20, 30];
export const MAX_PAGE = 9999;
export const MAX_MINUTES = 1440;

/** The time that is suggested for earlier days, since books are mostly read in the evening. */
const USUAL_TIME: TimeOfDay = { h: 20, m: 30 };

interface TimeOfDay {
  h: number;
  m: number;
}

export type DayChoice = 'today' | 'yesterday' | 'earlier';

/** What the form holds while it is being filled in. */
export interface LogEntry {
  day: DayChoice;
  earlierDay: string;
  time: TimeOfDay;
  preset: number | null;
  /** Minutes are typed instead of chosen. */
  custom: boolean;
  customText: string;
  pageText: string;
  mode: ReadingMode | null;
}

export const latestEarlierDay = () => addDays(localDate(), -2);

export function newEntry(day: DayChoice, minutes: number | null): LogEntry {
  const custom = minutes !== null && !DURATION_PRESETS.includes(minutes);
  return {
    day,
    earlierDay: latestEarlierDay(),
    time: USUAL_TIME,
    preset: custom ? null : minutes,
    custom,
    customText: custom ? String(minutes) : '',
    pageText: '',
    mode: null,
  };
}

export const atTime = (day: Date, { h, m }: TimeOfDay): Date =>
  new Date(day.getFullYear(), day.getMonth(), day.getDate(), h, m);

export const clockText = (at: Date): string => localDateTime(at).slice(11, 16);

/** When the book was read; null if that was today. */
export function entryTime({ day, earlierDay, time }: LogEntry): Date | null {
  if (day === 'today') return null;
  return atTime(parseDay(day === 'yesterday' ? yesterday() : earlierDay), time);
}

export const draftOf = (entry: LogEntry): LogDraft => ({
  minutes: entry.custom ? wholeNumber(entry.customText, MAX_MINUTES) : entry.preset,
  page_no: wholeNumber(entry.pageText, MAX_PAGE),
  mode: entry.mode,
  at: entryTime(entry),
});

/** The name of the day of a reading; null if that is today. */
export function logDayLabel(at: Date | null, t: UiStrings): string | null {
  const day = at && localDate(at);
  if (!day || day === localDate()) return null;
  if (day === yesterday()) return t.logsPage.manualYesterday;
  return t.milestones.dateMD(at.getMonth() + 1, at.getDate());
}

export function logActionLabel({ at }: Pick<LogDraft, 'at'>, t: UiStrings): string {
  const day = logDayLabel(at, t);
  return day ? t.logsPage.dayLogTo(day) : t.common.ok;
}
