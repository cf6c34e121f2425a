import { localDate, otherYear, parseYmd, yesterday } from '@/lib/day';
import { type ListedLog, type ReadingMode } from '@/store/reading-logs';
import { type UiStrings } from '@/strings';

/** The time of a reading, as seen from today. */
export function formatLogTime(readAt: string, { logsPage: t }: UiStrings): string {
  const day = readAt.slice(0, 10);
  const time = readAt.slice(11, 16);
  if (day === localDate()) return t.today(time);
  if (day === yesterday()) return t.yesterday(time);
  const date = parseYmd(day);
  return date ? t.monthDay(date[1], date[2], time, otherYear(day)) : readAt.slice(0, 16);
}

export const childPhrase = (
  { logsPage: t }: UiStrings,
  name: string,
  mode: ReadingMode | null,
): string => (mode === 'solo' ? t.readSelf(name) : t.readTo(name));

type LogReceipt = Pick<ListedLog, 'title' | 'read_at' | 'duration_min' | 'mode' | 'child_name'>;

/** A log on one line, for the notices that it was changed or deleted. */
export const logReceiptDetail = (t: UiStrings, log: LogReceipt): string =>
  [
    `${t.common.bookTitle(log.title)} · `,
    formatLogTime(log.read_at, t),
    log.duration_min ? t.logsPage.minutesSuffix(log.duration_min) : '',
    log.child_name ? childPhrase(t, log.child_name, log.mode) : '',
  ].join('');
