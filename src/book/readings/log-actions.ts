import { notify } from '@/capsule';
import { type LogDraft, logDayLabel } from '@/log/entry/log-draft';
import { checkReaction } from '@/log/reaction/ask';
import { celebrateReading, checkCelebration } from '@/milestones/celebrate';
import { addReadingLog, updateReadingLog } from '@/store/reading-logs';
import { sync } from '@/sync';

import { type BookPage } from '../page/book-page';

const warn = (error: unknown) => console.warn('[book]', error);

function tellLogged({ id, book, t }: BookPage, day: string | null): void {
  notify(day ? t.logsPage.dayLogged(day) : t.loggedToast, {
    tone: 'success',
    detail: t.common.bookTitle(book.title),
    route: `/book/${id}`,
  });
}

export async function logReading(page: BookPage, draft: LogDraft): Promise<void> {
  const { id, child, t } = page;
  const { minutes, at, page_no, mode } = draft;
  const childId = child?.id ?? null;
  const logId = await addReadingLog(id, childId, minutes, null, at, { page_no, mode });
  void sync();
  tellLogged(page, logDayLabel(at, t));
  celebrateReading(childId).catch(warn);
  checkReaction(logId, id, childId, minutes).catch(warn);
}

/** What follows a reading that was logged elsewhere, now that nothing is left to add. */
export async function settleLog(page: BookPage, logId: string, minutes: number | null = null) {
  const childId = page.child?.id ?? null;
  checkCelebration(childId).catch(warn);
  checkReaction(logId, page.id, childId, minutes).catch(warn);
}

/** Adds to a log how long and how far somebody read. */
export async function completeLog(page: BookPage, logId: string, draft: LogDraft): Promise<void> {
  const { minutes, page_no, mode } = draft;
  try {
    if (minutes || page_no || mode) {
      await updateReadingLog(logId, {
        ...(minutes && { duration_min: minutes }),
        ...(page_no && { page_no }),
        ...(mode && { mode }),
      });
      void sync();
    }
    tellLogged(page, null);
  } finally {
    await settleLog(page, logId, minutes);
  }
}
