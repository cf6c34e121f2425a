/*
 * Toggles the book in the child's plan, confirms it with a toast and then starts a sync. The
 * direction comes from planPicked as the page showed it, not from a fresh read of the store.
 */
import { usesAdvancedPlan } from '@/api/current-child';
import { notify } from '@/capsule';
import { getGoalsForChild } from '@/store/goals';
import { addPlanPick, removePlanPick } from '@/store/plan-picks';
import { sync } from '@/sync';

import { type BookPage } from '../page/book-page';

/** Puts the book into the child's next plan, or takes it out again. */
export async function togglePick(page: BookPage): Promise<void> {
  const { id, book, child, planPicked, t } = page;
  const childId = child?.id ?? null;
  const about = { detail: t.common.bookTitle(book.title), route: '/(tabs)/plan' };
  if (planPicked) {
    await removePlanPick(id, childId);
    notify(t.pickRemovedToast(child?.name), { ...about, tone: 'info' });
  } else {
    await addPlanPick(id, childId);
    const goals = childId ? await getGoalsForChild(childId) : null;
    // Picks a function, not a text; it is called with the child's name below.
    const added = usesAdvancedPlan(goals?.plan_style) ? t.lanes.pickedSchool : t.pickAddedToast;
    notify(added(child?.name), {
      ...about,
      tone: 'success',
      group: `plan-pick:${childId ?? ''}`,
      mergeLabel: (count) => t.pickAddedMerged(count, child?.name),
    });
  }
  // Not awaited, so the action finishes without waiting for the sync.
  void sync();
}
