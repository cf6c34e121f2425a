/*
 * Turns changes to the reading log into what must follow them: the list is loaded again and the
 * user is told. Edits and new readings share one helper, which reloads and then hands a notice to
 * `afterReading`. A deletion asks first and sees to its own reload, sync and toast.
 */
import { notify } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { isSure } from '@/ui/questions';
import { deleteReadingLog, type ListedLog } from '@/store/reading-logs';
import { sync } from '@/sync';
import { useStrings } from '@/ui/use-strings';

import { afterReading, type Following } from '../after-reading';
import { type SavedLog } from '../edit/edit-sheet';
import { type LogDraft, logDayLabel } from '../entry/log-draft';
import { type BookChoice } from '../pick-book/book-choices';
import { logReceiptDetail } from '../receipts';
import { type LogData } from './load-log';

/** What follows on each change that is made from the log tab. */
export function useLogChanges(data: LogData | undefined, isChild: boolean, reload: () => void) {
  const t = useStrings();
  const childId = data?.childId ?? null;

  const follow = (following: Following) => {
    reload();
    afterReading(childId, following);
  };

  // Any answer but yes ends here with nothing changed. The row is gone before the reload starts,
  // so the new load can't bring it back. Nothing waits for the sync.
  const remove = useAction(async (_, log: ListedLog) => {
    const asks = { title: t.logsPage.deleteAsk, label: t.common.del, kind: 'destructive' } as const;
    if (!(await isSure(asks))) return;
    await deleteReadingLog(log.id);
    const detail = logReceiptDetail(t, isChild ? { ...log, child_name: null } : log);
    reload();
    void sync();
    notify(t.logsPage.deletedToast, { tone: 'success', detail, route: `/book/${log.book_id}` });
  });

  return {
    remove: remove.run,
    edited(saved: SavedLog) {
      // The child's name is looked up by id in the loaded data. It is null for `isChild`, before
      // the data is there, or if no child matches.
      const child = isChild ? null : data?.children.find(({ id }) => id === saved.child_id);
      const detail = logReceiptDetail(t, { ...saved, child_name: child?.name ?? null });
      follow({ notice: { title: t.logsPage.editedToast, detail, bookId: saved.bookId } });
    },
    backfilled(book: BookChoice, logId: string, { at, minutes }: LogDraft) {
      const day = logDayLabel(at, t);
      // Without a day label the general text stands in.
      const title = day ? t.logsPage.dayLogged(day) : t.loggedToast;
      follow({
        notice: { title, detail: t.common.bookTitle(book.title), bookId: book.id },
        asksAbout: { logId, bookId: book.id, minutes },
      });
    },
    loggedByHand(book: BookChoice) {
      const { title, id } = book;
      follow({ notice: { title: t.logsPage.manualSaved, detail: title, bookId: id } });
    },
  };
}
