import { notify } from '@/capsule';
import { inBackground } from '@/lib/in-background';
import { useAction } from '@/lib/use-action';
import { checkCelebration } from '@/milestones/celebrate';
import { checkMilestones } from '@/milestones/settling';
import { isSure } from '@/ui/questions';
import { deleteReadingLog, type ListedLog } from '@/store/reading-logs';
import { sync } from '@/sync';
import { useStrings } from '@/ui/use-strings';

import { type SavedLog } from '../edit/edit-sheet';
import { type LogDraft, logDayLabel } from '../entry/log-draft';
import { type BookChoice } from '../pick-book/book-choices';
import { checkReaction } from '../reaction/ask';
import { logReceiptDetail } from '../receipts';
import { type LogData } from './load-log';

interface Receipt {
  title: string;
  detail: string;
  bookId: string;
}

/** What follows on each change that is made from the log tab. */
export function useLogChanges(data: LogData | undefined, isChild: boolean, reload: () => void) {
  const t = useStrings();
  const childId = data?.childId ?? null;

  const tell = ({ title, detail, bookId }: Receipt) => {
    reload();
    void sync();
    notify(title, { tone: 'success', detail, route: `/book/${bookId}` });
  };
  const celebrate = () => {
    for (const check of [checkCelebration, checkMilestones]) inBackground('log', check(childId));
  };

  const remove = useAction(async (_, log: ListedLog) => {
    const asks = { title: t.logsPage.deleteAsk, label: t.common.del, kind: 'destructive' } as const;
    if (!(await isSure(asks))) return;
    await deleteReadingLog(log.id);
    const detail = logReceiptDetail(t, isChild ? { ...log, child_name: null } : log);
    tell({ title: t.logsPage.deletedToast, detail, bookId: log.book_id });
  });

  return {
    remove: remove.run,
    edited(saved: SavedLog) {
      const child = isChild ? null : data?.children.find(({ id }) => id === saved.child_id);
      const detail = logReceiptDetail(t, { ...saved, child_name: child?.name ?? null });
      tell({ title: t.logsPage.editedToast, detail, bookId: saved.bookId });
      celebrate();
    },
    backfilled(book: BookChoice, logId: string, { at, minutes }: LogDraft) {
      const day = logDayLabel(at, t);
      const title = day ? t.logsPage.dayLogged(day) : t.loggedToast;
      tell({ title, detail: t.common.bookTitle(book.title), bookId: book.id });
      celebrate();
      inBackground('log', checkReaction(logId, book.id, childId, minutes));
    },
    loggedByHand(book: BookChoice) {
      tell({ title: t.logsPage.manualSaved, detail: book.title, bookId: book.id });
      celebrate();
    },
  };
}
