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
  /** Null in a family without children. */
  childId: string | null;
  members: FamilyMember[];
  state: MilestoneState;
}

/** How long the former wall stays while the next one loads. */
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

/** A number that changes with the app's current child, so that the wall can follow it. */
function useCurrentChildTurn(): number {
  const [turn, setTurn] = useState(0);
  useEffect(() => subscribeCurrentChild(() => setTurn((was) => was + 1)), []);
  return turn;
}

/** Whether `waits` has been true for longer than `PATIENCE_MS`. */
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

/**
 * One child's wall. Only the newest request counts, so a reload never brings a former child back.
 */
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
  // If a child's wall can't be loaded, the page goes back to the one that it showed before.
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
