import { useEffect, useState } from 'react';

import { getCurrentChildId, subscribeCurrentChild } from '@/api/current-child';
import { useHandler } from '@/lib/use-handler';
import { syncedLoads } from '@/jobs/on-synced';
import { useLoad } from '@/lib/use-load';
import { useNextDay } from '@/lib/use-today';
import { type Child, listChildren } from '@/store/children';
import { waitForFirstSync } from '@/sync/first-sync';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { type CompareInput, loadCompareInput } from '../figures/compare';
import { type AnalyticsInput, loadAnalyticsInput } from '../figures/report';

export interface Insights {
  children: readonly Child[];
  childId: string | null;
  input: AnalyticsInput;
  /** Null in a family with fewer than two children. */
  compare: CompareInput | null;
}

async function loadInsights(): Promise<Insights> {
  await waitForFirstSync();
  const [children, childId] = await Promise.all([listChildren(), getCurrentChildId()]);
  const [input, compare] = await Promise.all([
    loadAnalyticsInput(childId),
    children.length > 1 ? loadCompareInput(childId) : null,
  ]);
  return { children, childId, input, compare };
}

/**
 * Loads what the current child and its siblings have read. It is loaded again when another child is
 * chosen, or when a sync has brought something new.
 */
export function useInsights() {
  const [synced] = useState(syncedLoads);
  const load = useLoad(() => synced.load(loadInsights));
  const reload = useHandler(load.reload);
  useReloadOnReturn(reload);
  useNextDay(reload);
  useEffect(() => {
    const stops = [subscribeCurrentChild(reload), synced.follow(reload)];
    return () => stops.forEach((stop) => stop());
  }, [reload, synced]);
  return load;
}
