import { useEffect, useState } from 'react';

import { getCurrentChildId, subscribeCurrentChild } from '@/api/current-child';
import { type FamilyMember, getCachedMembers } from '@/api/family-members';
import { signal, useSignal } from '@/lib/signal';
import { useNextDay } from '@/lib/use-today';
import { type Child, listChildren } from '@/store/children';
import { useLocalLoad } from '@/store/use-local-load';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { loadMilestones, type MilestoneState } from '../milestones';

export interface ChildWallData {
  children: readonly Child[];
  /** None in a family without children. */
  childId: string | null;
  members: FamilyMember[];
  state: MilestoneState;
}

/** The former wall stands until the next one is there, but not for longer than this. */
const PATIENCE_MS = 300;

/** How many badges each child has; a wall that opens again can say so at once. */
const counts = signal<ReadonlyMap<string, number>>(new Map());

const keepCounts = (known: [string, number][]) => counts.set(new Map([...counts.get(), ...known]));

async function loadWall(wanted: string | null): Promise<ChildWallData> {
  const [children, current, members] = await Promise.all([
    listChildren(),
    getCurrentChildId(),
    getCachedMembers(),
  ]);
  const childId = children.find(({ id }) => id === wanted)?.id ?? current;
  const state = await loadMilestones(childId);
  if (childId) keepCounts([[childId, state.earned.length]]);
  return { children, childId, members, state };
}

async function countAll(): Promise<void> {
  const counted = (await listChildren()).map(async ({ id }): Promise<[string, number]> => {
    const { earned } = await loadMilestones(id);
    return [id, earned.length];
  });
  keepCounts(await Promise.all(counted));
}

/** The app's child, for as long as nobody has chosen another one here. */
function useCurrentChildTurn(): number {
  const [turn, setTurn] = useState(0);
  useEffect(() => subscribeCurrentChild(() => setTurn((was) => was + 1)), []);
  return turn;
}

/** Whether it has lasted for longer than somebody waits without a word. */
function useLate(waits: boolean): boolean {
  const [late, setLate] = useState(false);
  if (!waits && late) setLate(false);
  useEffect(() => {
    if (!waits) return;
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [waits]);
  return late;
}

/** One child's wall. Only the newest wish is answered: no reload brings another child back. */
export function useChildWall(first: string | null) {
  const [pinned, pin] = useState(first);
  const turn = useCurrentChildTurn();
  const load = useLocalLoad(() => loadWall(pinned), pinned ?? `current ${turn}`);
  const counting = useLocalLoad(countAll);
  useReloadOnReturn(() => {
    load.reload();
    counting.reload();
  });
  useNextDay(load.reload);

  const [last, setLast] = useState<ChildWallData>();
  if (load.data && load.data !== last) setLast(load.data);
  // A child whose wall cannot be had leaves the former one there.
  if (load.error && !load.data && last && pinned !== last.childId) pin(last.childId);
  const isSwitching = !load.data && !!last;
  return {
    load,
    wall: load.data ?? last,
    isSwitching,
    isLate: useLate(isSwitching),
    /** The child that is shown, or will be. */
    childId: load.data ? load.data.childId : (pinned ?? last?.childId ?? null),
    pin,
    counts: useSignal(counts),
  };
}
