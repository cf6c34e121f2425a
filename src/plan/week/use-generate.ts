import { useEffect } from 'react';

import { generatePlan } from '@/api/plans';
import { notify, removeTask, upsertTask } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { scopeGuard } from '@/lib/scope';
import { type Child } from '@/store/children';
import { getLatestPlan, savePlanLocal } from '@/store/plans';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

const TASK = 'plan';

/**
 * Has the service make a plan for the child that is shown when the user taps, even if another child
 * is chosen before the plan comes.
 */
export function useGenerate() {
  const make = useAction(async (live, child: Child, onMade: () => void) => {
    const guard = scopeGuard();
    // Asked before the sync, which may bring a plan that the other parent has just made.
    const shown = await guard(getLatestPlan(child.id));
    // The service plans with the goals, picks and lists that it knows, so new ones are sent first.
    await guard(syncFresh().catch(() => null));
    const { plan, plan_id, created_at } = await guard(generatePlan(child.id, shown?.id));
    await guard(savePlanLocal(child.id, plan, plan_id, created_at));
    const { planPage: t } = currentStrings();
    notify(t.generatedToast, {
      tone: 'success',
      detail: t.generatedFor(child.name),
      route: '/(tabs)/plan',
      unread: true,
    });
    if (live()) onMade();
  });

  useTask(make.busy);
  return make;
}

function useTask(running: boolean): void {
  useEffect(() => {
    if (!running) return;
    const { capsule: t } = currentStrings();
    upsertTask({ id: TASK, kind: 'busy', title: t.planTask, detail: t.planTaskDetail });
    return () => removeTask(TASK);
  }, [running]);
}
