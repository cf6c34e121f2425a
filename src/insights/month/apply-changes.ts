import { usesAdvancedPlan } from '@/api/current-child';
import { generatePlan } from '@/api/plans';
import { scopeGuard } from '@/lib/scope';
import { getDb } from '@/store/db';
import { changeGoals, getGoalsForChild } from '@/store/goals';
import { addPlanPick, isPlanPicked } from '@/store/plan-picks';
import { savePlanLocal } from '@/store/plans';
import { syncFresh } from '@/sync';

import { type CoverBook } from '../figures/days';
import { type AdjustmentOf, type MonthAdjustment } from './adjustments';

/** The books that the chosen changes put into the plan, each once. */
export function pickedBooks(chosen: MonthAdjustment[]): CoverBook[] {
  const books = chosen.flatMap((one): CoverBook[] => (one.lever === 'picks' ? one.books : []));
  return [...new Map(books.map((book) => [book.book_id, book])).values()];
}

/** Leaves out the changes whose books have all been picked for the plan already. */
export const stillOffered = (
  offered: MonthAdjustment[],
  picked: { book_id: string }[],
): MonthAdjustment[] => {
  const ids = new Set(picked.map(({ book_id }) => book_id));
  return offered.filter(
    (one) => one.lever === 'goal' || one.books.some(({ book_id }) => !ids.has(book_id)),
  );
};

export const goalChange = (chosen: MonthAdjustment[]): AdjustmentOf<'goal'> | null =>
  chosen.find((one) => one.lever === 'goal') ?? null;

/** Saves the books as picks, and the new goal. The child's other goals stay as they are. */
async function saveChanges(childId: string, chosen: MonthAdjustment[]) {
  const ids = pickedBooks(chosen).map(({ book_id }) => book_id);
  const known = await Promise.all(ids.map((id) => isPlanPicked(id, childId)));
  const goals = await getGoalsForChild(childId);
  const goal = goalChange(chosen);
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    for (const [at, id] of ids.entries()) if (!known[at]) await addPlanPick(id, childId, tx);
    if (!goal) return;
    const field = goal.unit === 'minutes' ? 'minutes_per_session' : 'times_per_week';
    await changeGoals(childId, { [field]: goal.suggest }, tx);
  });
  return goals;
}

/**
 * Saves the chosen changes and has a new plan made with them. If the service can't be reached, the
 * changes stay saved: `onSaved` tells the page that they needn't be chosen again.
 */
export async function applyChanges(
  childId: string,
  chosen: MonthAdjustment[],
  onSaved: () => void,
): Promise<void> {
  const step = scopeGuard();
  const goals = await step(saveChanges(childId, chosen));
  await step(syncFresh());
  onSaved();
  // A child who reads alone has no weekly plan: its books come day by day.
  if (usesAdvancedPlan(goals?.plan_style)) return;
  const { plan, plan_id, created_at } = await step(generatePlan(childId));
  await step(savePlanLocal(childId, plan, plan_id, created_at));
}
