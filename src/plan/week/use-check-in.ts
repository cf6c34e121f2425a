/*
 * Logs a planned book or takes its reading back, both starting from `check`. An unread book
 * becomes the target, which opens the entry, and `submit` then saves the log and remembers the
 * picks that it ended. A read book goes to `undo`, which finds the fitting log, may ask first,
 * deletes it and restores those picks. They are remembered in a ref, so they last only as long as
 * the hook stays mounted.
 */
import { useRef, useState } from 'react';

import { type AccessRecord } from '@/api/access';
import { companionLabel, getCachedMembers, getMyUserId } from '@/api/family-members';
import { notify } from '@/capsule';
import { localDate } from '@/lib/day';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { afterReading } from '@/log/after-reading';
import { type LogDraft } from '@/log/entry/log-draft';
import { logReceiptDetail } from '@/log/receipts';
import { getDb } from '@/store/db';
import { addPlanPick, picksReadWith } from '@/store/plan-picks';
import { addReadingLog, deleteReadingLog, getLatestReadingLogOwner } from '@/store/reading-logs';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { useBookId } from '@/sync/use-book-id';
import { isSure } from '@/ui/questions';

import { type PlanState } from '../facts/use-plan';

interface Target {
  bookId: string;
  title: string;
  /** The child that the reading is for, even if another one is chosen before it is saved. */
  childId: string | null;
}

/** Logs that a planned book was read, and takes that back. */
export function useCheckIn({ data, reload }: PlanState, access: AccessRecord) {
  const [target, setTarget] = useState<Target | null>(null);
  /** The picks that each logged reading has ended. They return when the reading is taken back. */
  const endedPicks = useRef(new Map<string, string[]>());
  const bookId = useBookId(target?.bookId);
  const child = data?.child ?? null;
  // An id that no day of the plan lists gives an empty title.
  const titleOf = (id: string) =>
    data?.days.flatMap(({ books }) => books).find((book) => book.book_id === id)?.title ?? '';

  const undo = useAction(
    async (_live, id: string, date: string) => {
      // Only the date part is kept, so that a reading from the day the plan was made counts
      // whatever its hour.
      const madeOn = data?.plan?.created_at.slice(0, 10) ?? null;
      const latest = (from: string | null, to?: string) =>
        getLatestReadingLogOwner(id, child?.id ?? null, from, to);
      // The week may list the book twice. What was read on this very day goes first.
      const [onThisDay, ofPlan, userId] = await Promise.all([
        latest(date, date),
        latest(madeOn),
        getMyUserId(),
      ]);
      // If the book was read on Monday and again today, undoing Monday takes Monday's log. If
      // nothing was logged on that day, the latest one since the plan was made goes instead.
      const log = onThisDay ?? ofPlan;
      if (!log) return;
      const t = currentStrings();
      // A log without a `user_id` counts as the user's own.
      const isOthers = !!log.user_id && log.user_id !== userId;
      if (!access.isManager && isOthers) {
        notify(t.logsPage.notMineHint(log.user_name));
        return;
      }
      const receipt = { ...log, title: titleOf(id), child_name: child?.name ?? null };
      const detail = logReceiptDetail(t, receipt);
      // Only the user's own log from today goes without a question. A manager may delete another
      // person's log, but is asked first and told who read.
      if (isOthers || !log.read_at.startsWith(localDate())) {
        const reader = isOthers && companionLabel(log, await getCachedMembers());
        const text = reader ? detail + t.logsPage.readBy(reader) : detail;
        const asks = { title: t.logsPage.deleteAsk, text, label: t.common.del } as const;
        if (!(await isSure({ ...asks, kind: 'destructive' }))) return;
      }
      const db = await getDb();
      // Both writes use `tx`, so the log can't vanish without its picks coming back.
      await db.withTransaction(async (tx) => {
        await deleteReadingLog(log.id, tx);
        // Empty for a log that this hook did not save itself; then only the log is deleted.
        const picks = endedPicks.current.get(log.id) ?? [];
        for (const pick of picks) await addPlanPick(pick, child?.id ?? null, tx);
      });
      void sync();
      reload();
      notify(t.undoneToast, {
        tone: 'success',
        detail,
        route: `/book/${id}`,
      });
    },
    (id) => id,
  );

  const submit = useAction(async (_live, { minutes, page_no, mode }: LogDraft) => {
    if (!target || !bookId) return;
    const { title, childId } = target;
    // Read before the log is saved, because the reading ends these picks and they could not be
    // collected afterwards.
    const picks = await scopeGuard()(picksReadWith(bookId, childId));
    const logId = await addReadingLog(bookId, childId, minutes, null, null, { page_no, mode });
    endedPicks.current.set(logId, picks);
    setTarget(null);
    reload();
    const t = currentStrings();
    afterReading(childId, {
      notice: { title: t.loggedToast, detail: t.common.bookTitle(title), bookId },
      asksAbout: { logId, bookId, minutes },
    });
  });

  return {
    isOpen: target !== null,
    close: () => setTarget(null),
    submit: submit.run,
    // `date` matters only for taking a reading back. A new one is saved without it, whichever day
    // of the week was checked.
    check(id: string, isRead: boolean, date: string) {
      if (!access.canLog) notify(currentStrings().permDeniedLog);
      else if (isRead) undo.run(id, date);
      else setTarget({ bookId: id, title: titleOf(id), childId: child?.id ?? null });
    },
  };
}
