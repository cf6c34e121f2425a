/*
 * Holds the choices for replacing a planned book and carries the replacement out. `open` resets
 * them and, for a book that came from a list, starts a search for that list's next title. `run`
 * sends the swap to the service, stores the plan that comes back, closes and reloads. The title
 * found by the search is only for display: it is not sent, and the service's answer decides which
 * book comes.
 */
import { useRef, useState } from 'react';

import { swapPlanBook } from '@/api/plans';
import { notify } from '@/capsule';
import { type PlanSwapReason } from '@/lib/plan-lang';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { listBookListItems } from '@/store/list-items';
import { type PlanWhy, updatePlanContentLocal } from '@/store/plans';
import { setsWithin } from '@/store/sets';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { weeklyNext } from '../lanes/list-lane';
import { type PlanData } from '../facts/load-plan';
import { type PlanState } from '../facts/use-plan';

interface SwapSubject {
  planId: string;
  bookId: string;
  title: string;
  why: PlanWhy | null;
}

type SwapTarget = 'list' | 'shelf';

/**
 * Checks the id as well as the code, so that callers can use `why.list_id` as a string afterwards.
 */
export const isListBook = (why: PlanWhy | null): why is PlanWhy & { list_id: string } =>
  why?.code === 'list' && !!why.list_id;

/** Puts another book in the place of a planned one. */
export function useSwap({ data, reload }: PlanState) {
  const [subject, setSubject] = useState<SwapSubject | null>(null);
  const [reason, setReason] = useState<PlanSwapReason | null>(null);
  const [target, setTarget] = useState<SwapTarget>('list');
  const [next, setNext] = useState<{ title: string; n: number } | null>(null);
  // Numbers the searches so that a slow one can't overwrite a newer one. Opening a list book
  // raises this to 1 and its search to 2; opening another makes it 3 and 4. The first search still
  // holds 2, sees 4 and drops its result.
  const turn = useRef(0);

  const findNext = async ({ child, followed, plan, planned }: PlanData, listId: string) => {
    const mine = ++turn.current;
    try {
      const passed = [...planned, ...(plan?.plan.swapped_out ?? [])];
      // Books already planned or swapped out can't come next, and neither can the sets found for
      // them.
      const over = new Set([...passed, ...(await setsWithin(passed))]);
      const items = await listBookListItems(listId, child?.id ?? null);
      // A list that is no longer followed has no next book, so the target falls to the shelf, as
      // it does when the list has nothing left.
      const item = followed.includes(listId) ? weeklyNext(items, over) : null;
      if (turn.current !== mine) return;
      // `n` is the place in the list counted from 1: the item at index 2 is number 3. `indexOf`
      // compares by identity, so `weeklyNext` has to return one of these very items.
      if (item) setNext({ title: item.title, n: items.indexOf(item) + 1 });
      else setTarget('shelf');
    } catch (error) {
      // A failed search leaves `next` empty and the target as it was; the swap can still be run.
      console.warn('[plan]', error);
    }
  };

  const swap = useAction(async () => {
    if (!subject) return;
    const { planId, bookId, title, why } = subject;
    // Not the revision from when the sheet opened: a sync may have brought a newer one since. If the
    // plan has gone with that sync, the service refuses, and the user hears of it.
    const rev = data?.plan?.rev ?? 0;
    const guard = scopeGuard();
    // `target` starts as 'list' for every book, so it is sent only where a list is really behind
    // the book.
    const to = isListBook(why) ? target : null;
    const answer = await guard(swapPlanBook(planId, bookId, reason, to));
    await guard(updatePlanContentLocal(planId, answer.plan, rev));
    // A sync that is already running may still bring the old book back. So another one follows it.
    void syncFresh();
    setSubject(null);
    reload();
    const { planPage: t, common } = currentStrings();
    // For the first two reasons the notice is about the book that was taken out and links to it.
    // Otherwise it names the new book, with null where the answer has no title or id.
    const about =
      reason === 'missing'
        ? { detail: t.swappedMissingHint(title), route: `/book/${bookId}` }
        : reason === 'read_recently'
          ? { detail: t.swappedReadHint(title), route: `/book/${bookId}` }
          : {
              detail: answer.title ? common.bookTitle(answer.title) : null,
              route: answer.book_id ? `/book/${answer.book_id}` : null,
            };
    notify(t.swappedToast, { tone: 'success', ...about });
  });

  return {
    subject,
    reason,
    // Choosing the same reason again clears it, and a swap without a reason is sent with null.
    chooseReason: (chosen: PlanSwapReason) => setReason(chosen === reason ? null : chosen),
    target,
    setTarget,
    next,
    busy: swap.busy,
    run: swap.run,
    // Does nothing while a swap is running.
    close: () => swap.busy || setSubject(null),
    open(bookId: string, title: string, why: PlanWhy | null) {
      if (!data?.plan) return;
      turn.current += 1;
      setReason(null);
      setNext(null);
      setTarget('list');
      setSubject({ planId: data.plan.id, bookId, title, why });
      if (isListBook(why)) void findNext(data, why.list_id);
    },
  };
}

export type Swap = ReturnType<typeof useSwap>;
