/*
 * Keeps a draft of which lists a child follows and how many a week, and writes it when the user
 * commits. The draft is laid over the loaded plan on each render, which yields the lists to add
 * and to remove. A commit stores both in one transaction, sends the toasts, reloads the plan and
 * leaves a receipt for the first page. The draft itself is cleared by `begin`, not by the commit.
 */
import { useState } from 'react';

import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { type ListSummary } from '@/store/book-lists';
import { type Child } from '@/store/children';
import { getDb } from '@/store/db';
import { mustBeThere } from '@/store/gone';
import { followList, unfollowList } from '@/store/list-follows';
import { listBookListItems } from '@/store/list-items';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { listsPerWeek } from '../../facts/plan-facts';
import { type PlanState } from '../../facts/use-plan';

/** What the settings' first page says about a list that the child has just begun to follow. */
export interface FollowReceipt {
  title: string;
  /**
   * Title of the first book in the list with the state "have", or null if there is none.
   */
  next: string | null;
  noneAtHome: boolean;
}

/** Holds only what the user has changed, so that another parent's changes in the meantime stay. */
interface Draft {
  /**
   * List id to the wanted state. A list without an entry keeps its saved state.
   */
  tapped: ReadonlyMap<string, boolean>;
  perWeek: number | null;
}

const untouched: Draft = { tapped: new Map(), perWeek: null };

/** The lists that the user chooses for a child. The child follows them once they are saved. */
export function useFollows({ data, reload, updateGoals }: PlanState, solo: boolean) {
  const [draft, setDraft] = useState(untouched);
  const [panel, setPanel] = useState<{ open: boolean; rows: string[] }>({ open: false, rows: [] });
  const [receipt, setReceipt] = useState<FollowReceipt | null>(null);
  const saved = data?.followed ?? [];
  const savedPerWeek = data ? Math.min(7, listsPerWeek(data.goals)) : 0;
  const perWeek = draft.perWeek ?? savedPerWeek;
  const isThere = (listId: string) => data?.lists.some(({ id }) => id === listId);
  // A tap counts only if it differs from what is saved, so tapping twice changes nothing. Lists
  // that are no longer in the loaded data are left out.
  const added = [...draft.tapped.keys()].filter(
    (id) => draft.tapped.get(id) && !saved.includes(id) && isThere(id),
  );
  const removed = saved.filter((id) => draft.tapped.get(id) === false);
  const follows = [...saved.filter((id) => !removed.includes(id)), ...added];

  const commit = useAction(async (live, then: (changed: boolean) => void) => {
    if (!data?.child) return;
    const { child, lists } = data;
    const guard = scopeGuard();
    // Seven is the most that can be chosen here: a higher stored number stays until it is changed.
    const paceChanged = !solo && perWeek !== savedPerWeek;
    // All changes share one transaction: if a list to follow is gone and `mustBeThere` throws, the
    // unfollows before it are undone too.
    if (added.length + removed.length > 0) {
      const db = await guard(getDb());
      await guard(
        db.withTransaction(async (tx) => {
          for (const id of removed) await unfollowList(child.id, id, tx);
          for (const id of added) {
            await mustBeThere('book_lists', id, tx);
            await followList(child.id, id, tx);
          }
        }),
      );
    }
    if (paceChanged) updateGoals({ list_per_week: perWeek });
    else if (added.length + removed.length > 0) void sync();
    const titleOf = (id: string) => lists.find((list) => list.id === id)?.title ?? '';
    tellUnfollowed(child, removed, titleOf);
    // Runs after the transaction, so the toasts speak only of changes that are stored.
    const newest = await guard(tellFollowed(child, added, titleOf));
    if (!live()) return;
    reload();
    const gone = removed.map(titleOf);
    // A new receipt replaces the old one. Without one, the old receipt stays unless its list,
    // matched by title, was just unfollowed.
    setReceipt((was) => newest ?? (was && gone.includes(was.title) ? null : was));
    setPanel({ open: false, rows: [] });
    // Tells the caller whether lists changed; a new weekly number alone gives false.
    then(added.length + removed.length > 0);
  });

  return {
    draft: { follows, perWeek },
    differs: added.length + removed.length > 0,
    saved,
    panel,
    receipt,
    busy: commit.busy,
    commit: commit.run,
    forgetReceipt: () => setReceipt(null),
    begin: () => setDraft(untouched),
    toggle: (id: string) =>
      setDraft((was) => {
        // Starts from the draft if the list was tapped before, else from the saved state.
        const follows = was.tapped.get(id) ?? saved.includes(id);
        return { ...was, tapped: new Map(was.tapped).set(id, !follows) };
      }),
    setPerWeek: (times: number) => setDraft((was) => ({ ...was, perWeek: times })),
    // The rows are fixed on opening, so a list unchecked in the panel keeps its row and can be
    // checked again. With a and b saved, a unchecked and c added, the rows are a, b and c.
    openPanel: () => setPanel({ open: true, rows: [...saved, ...added] }),
    closePanel: () => setPanel((was) => ({ ...was, open: false })),
  };
}

type TitleOf = (listId: ListSummary['id']) => string;

function tellUnfollowed({ name }: Child, removed: string[], titleOf: TitleOf): void {
  const { bookLists: t, common } = currentStrings();
  for (const id of removed) {
    notify(t.unfollowedToast(name), {
      detail: common.quoted(titleOf(id)),
      route: `/list/${id}`,
      silent: true,
    });
  }
}

async function tellFollowed(
  { id: childId, name }: Child,
  added: string[],
  titleOf: TitleOf,
): Promise<FollowReceipt | null> {
  const { bookLists: t, common, lanes } = currentStrings();
  let receipt: FollowReceipt | null = null;
  for (const id of added) {
    // The lists are stored by now, so a failed read only costs the receipt its details.
    const items = await listBookListItems(id, childId).catch(() => []);
    // An empty list does not count as "none at home".
    const noneAtHome = items.length > 0 && !items.some((item) => item.on_shelf);
    const title = titleOf(id);
    notify(t.followedToast(name), {
      tone: 'success',
      detail: [common.quoted(title), noneAtHome ? lanes.followedNoneAtHome : '']
        .filter(Boolean)
        .join(' · '),
      route: `/list/${id}`,
      silent: true,
    });
    const next = items.find((item) => item.state === 'have')?.title ?? null;
    // With several new lists, the receipt of the last one wins.
    receipt = { title, next, noneAtHome };
  }
  return receipt;
}
