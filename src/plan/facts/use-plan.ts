import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

import { subscribeCurrentChild } from '@/api/current-child';
import { isGuestNow } from '@/api/guest';
import { type SyncedLoads, syncedLoads } from '@/jobs/on-synced';
import { failureSlot } from '@/lib/failure';
import { inBackground } from '@/lib/in-background';
import { currentScopeEpoch } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLatest } from '@/lib/use-latest';
import { type Load, useLoad } from '@/lib/use-load';
import { useNextDay } from '@/lib/use-today';
import { whenIdle } from '@/lib/when-idle';
import { checkCelebration } from '@/milestones/celebrate';
import { changeGoals, type Goals } from '@/store/goals';
import { subscribeLocalData } from '@/store/local-changes';
import { defaultSelectedDate } from '@/store/plan-days';
import { sync } from '@/sync';
import { refreshShelfCount } from '@/sync/shelf-count';

import { loadPlan, type PlanData } from './load-plan';

/** What all parts of the plan tab share: the current child's plan and its settings. */
export interface PlanState {
  load: Load<PlanData>;
  data: PlanData | undefined;
  /** Loads everything again. To be called after changes that were not made through `save`. */
  reload: () => void;
  /** Changes with each load, so that the parts of the tab that load their own data do so again. */
  reloadKey: number;
  /** Changes when the user has changed settings that decide about the next books. */
  candKey: number;
  freshenCandidates: () => void;
  /**
   * Shows the change at once, then writes it. If that fails, the user is told, and the old values
   * return.
   */
  save: (change: Partial<PlanData>, write: (childId: string) => Promise<unknown>) => void;
  updateGoals: (change: Partial<Goals>) => void;
  selected: string | null;
  select: (date: string) => void;
}

export function usePlan(): PlanState {
  const saving = useRef<Promise<unknown>>(Promise.resolve());
  const [ahead, setAhead] = useState<{ childId: string; change: Partial<PlanData> } | null>(null);
  const [chosen, setChosen] = useState<string | null>(null);
  const [shown, setShown] = useState<string | null>(null);
  const [candKey, setCandKey] = useState(0);
  const [loads, setLoads] = useState<{ of?: PlanData; count: number }>({ count: 0 });

  const [synced] = useState(syncedLoads);
  const load = useLoad(async () => {
    for (;;) {
      const saved = saving.current;
      await saved;
      const data = await synced.load(loadPlan);
      // If the user has changed something in the meantime, this data is older than what the screen
      // shows. It is loaded again, so that the change doesn't jump back.
      if (saving.current === saved) return data;
    }
  });
  const reload = useHandler(load.reload);
  useReloads(reload, synced);

  if (load.data && load.data !== loads.of) {
    setLoads({ of: load.data, count: loads.count + 1 });
    setAhead(null);
  }
  const loadedChild = load.data?.child?.id ?? null;
  useEffect(() => {
    if (!loads.of) return;
    refreshShelfCount();
    inBackground('plan', checkCelebration(loadedChild));
  }, [loads.of, loadedChild]);

  const data =
    load.data && ahead && ahead.childId === loadedChild
      ? { ...load.data, ...ahead.change }
      : load.data;
  const latest = useLatest(data);
  const save: PlanState['save'] = (change, write) => {
    const childId = latest.current?.child?.id;
    if (!childId) return;
    const epoch = currentScopeEpoch();
    const here = () => epoch === currentScopeEpoch();
    setAhead((was) => ({
      childId,
      change: { ...(was?.childId === childId && was.change), ...change },
    }));
    saving.current = saving.current
      .then(() => (here() ? write(childId) : undefined))
      .then(() => void sync())
      .catch((error) => {
        if (!here()) return;
        failureSlot.call(error);
        reload();
      });
  };
  useNextDay(() => setChosen(null));
  const days = data?.days ?? [];
  const selected = days.some(({ date }) => date === chosen)
    ? chosen
    : defaultSelectedDate(days, shown);
  if (selected !== shown) setShown(selected);
  return {
    load,
    data,
    reload,
    reloadKey: loads.count,
    candKey,
    freshenCandidates: () => setCandKey((key) => key + 1),
    save,
    updateGoals(change) {
      if (!latest.current) return;
      const goals = { ...latest.current.goals, ...change };
      save({ goals }, (childId) => changeGoals(childId, change));
    },
    selected,
    select: setChosen,
  };
}

/**
 * Loads the plan again when the tab opens, when a sync has brought changes, for another child and
 * on a new day; for a guest, also after each local change.
 */
function useReloads(reload: () => void, synced: SyncedLoads): void {
  useFocusEffect(
    useCallback(() => {
      const stops = [whenIdle(reload), synced.follow(reload)];
      return () => stops.forEach((stop) => stop());
    }, [reload, synced]),
  );
  useNextDay(reload);
  useEffect(() => {
    const stops = [
      subscribeCurrentChild(reload),
      subscribeLocalData(() => isGuestNow() && reload()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [reload]);
}
