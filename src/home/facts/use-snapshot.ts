import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';

import { subscribeCurrentChild } from '@/api/current-child';
import { currentScopeEpoch } from '@/lib/scope';
import { useNextDay } from '@/lib/use-today';
import { whenIdle } from '@/lib/when-idle';
import { onAppActive } from '@/platform/app-state';
import { subscribeLocalData } from '@/store/db';

import { refreshShelfCount } from '@/sync/shelf-count';
import { reloadsOf } from './reloads';
import { loadSnapshot, type ShelfSnapshot } from './snapshot';

/**
 * The library as the tab shows it; null until the first load. It follows changes while the tab is
 * in front.
 */
export function useShelfSnapshot() {
  const [snapshot, setSnapshot] = useState<ShelfSnapshot | null>(null);
  const [{ reload, reloadIfChanged }] = useState(() =>
    reloadsOf(async () => {
      const epoch = currentScopeEpoch();
      const loaded = await loadSnapshot();
      if (epoch !== currentScopeEpoch()) return;
      setSnapshot(loaded);
      refreshShelfCount();
    }),
  );

  useFocusEffect(
    useCallback(() => {
      const stops = [
        whenIdle(reloadIfChanged),
        subscribeLocalData(reloadIfChanged),
        onAppActive((active) => active && reloadIfChanged()),
      ];
      return () => stops.forEach((stop) => stop());
    }, [reloadIfChanged]),
  );
  useNextDay(reloadIfChanged);
  useEffect(
    () =>
      subscribeCurrentChild(() => {
        reload().catch((error) => console.warn('[shelf]', error));
      }),
    [reload],
  );

  /** The wishes and the book lists load apart from the snapshot, and report their counts here. */
  const noteCount = (of: 'wishCount' | 'listsCount', count: number) =>
    setSnapshot((was) => (was && was[of] !== count ? { ...was, [of]: count } : was));
  return { snapshot, reload, noteCount };
}
