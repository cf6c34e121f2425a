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

/** An old notice may lead to a reading that is deleted or complete by now. */
export async function askForRest({ logs, isFree, sheets }: LivePage, logId: string): Promise<void> {
  const lacksMinutes = logs.some((log) => log.id === logId && !log.duration_min);
  if (lacksMinutes && (await isFree())) sheets.open('fillLog', logId);
}

/** Another child may be chosen by now. */
export const childOfLog = ({ logs }: BookPage, logId: string): string | null =>
  logs.find(({ id }) => id === logId)?.child_id ?? null;

/** Nothing is left to add to a reading that was logged elsewhere, where its badges were told of. */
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
