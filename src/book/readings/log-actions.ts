import { afterReading, type Following } from '@/log/after-reading';
import { type LogDraft, logDayLabel } from '@/log/entry/log-draft';
import { mustBeThere } from '@/store/gone';
import { addReadingLog, updateReadingLog } from '@/store/reading-logs';

import { type BookPage, type LivePage } from '../page/book-page';

const loggedNotice = ({ id, book, t }: BookPage, day: string | null) => ({
  title: day ? t.logsPage.dayLogged(day) : t.loggedToast,
  detail: t.common.bookTitle(book.title),
  bookId: id,
});

export async function logReading(page: BookPage, draft: LogDraft): Promise<void> {
  const { id, child, t } = page;
  const { minutes, at, page_no, mode } = draft;
  const childId = child?.id ?? null;
  const logId = await addReadingLog(id, childId, minutes, null, at, { page_no, mode });
  afterReading(childId, {
    notice: loggedNotice(page, logDayLabel(at, t)),
    asksAbout: { logId, bookId: id, minutes },
  });
}

/**
 * Asks for the minutes that a reading lacks. The notice that leads here may be old, and the reading
 * deleted or complete by now.
 */
export async function askForRest({ logs, isFree, sheets }: LivePage, logId: string): Promise<void> {
  const lacksMinutes = logs.some((log) => log.id === logId && !log.duration_min);
  if (lacksMinutes && (await isFree())) sheets.open('fillLog', logId);
}

/** The child of this reading. The app may show another child by now. */
export const childOfLog = ({ logs }: BookPage, logId: string): string | null =>
  logs.find(({ id }) => id === logId)?.child_id ?? null;

/**
 * Does what follows a reading, such as asking how the child liked the book. Called when the sheet
 * for missing minutes has closed; the badges were celebrated when the reading was logged.
 */
export async function settleLog(
  page: BookPage,
  logId: string,
  minutes: number | null = null,
  notice?: Following['notice'],
): Promise<void> {
  const asksAbout = { logId, bookId: page.id, minutes };
  afterReading(childOfLog(page, logId), { notice, withBadges: false, asksAbout });
}

/** Adds to a log how long and how far somebody read. */
export async function completeLog(page: BookPage, logId: string, draft: LogDraft): Promise<void> {
  const { minutes, page_no, mode } = draft;
  // Nobody is asked how the child liked a reading that has been deleted meanwhile.
  await mustBeThere('reading_logs', logId);
  let notice;
  try {
    await updateReadingLog(logId, {
      duration_min: minutes || undefined,
      page_no: page_no || undefined,
      mode: mode || undefined,
    });
    notice = loggedNotice(page, null);
  } finally {
    await settleLog(page, logId, minutes, notice);
  }
}
