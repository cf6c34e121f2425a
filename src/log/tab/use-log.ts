/*
 * Joins one load of the log with the pages fetched after it. Each render notes which data and how
 * many rows are shown, and the next load is given these, so it can cover the same stretch. Further
 * rows belong to one load and fall away with it. Focus, a new day, another child, a sync and a
 * guest's local changes all lead to the same `reload`.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

import { subscribeCurrentChild } from '@/api/current-child';
import { isGuestNow } from '@/api/guest';
import { type SyncedLoads, syncedLoads } from '@/jobs/on-synced';
import { useHandler } from '@/lib/use-handler';
import { useLatest } from '@/lib/use-latest';
import { useLoad } from '@/lib/use-load';
import { useNextDay } from '@/lib/use-today';
import { whenIdle } from '@/lib/when-idle';
import { subscribeLocalData } from '@/store/local-changes';
import { type ListedLog, listLogsPage, LOG_PAGE_SIZE } from '@/store/reading-logs';

import { loadLog, type LogData, type LogMode } from './load-log';

interface FurtherRows {
  /** The load whose rows these follow. Once the log is loaded again, they are dropped. */
  of: LogData;
  rows: ListedLog[];
  hasMore: boolean;
}

/** The log of the current child, page by page. */
export function useLog() {
  const [chosenMode, setChosenMode] = useState<LogMode | null>(null);
  const [further, setFurther] = useState<FurtherRows | null>(null);
  const shown = useRef<{ data: LogData; count: number }>(undefined);

  const [synced] = useState(syncedLoads);
  const load = useLoad(() => {
    // Nothing shown yet gives null. If a load of 20 rows was followed by 20 further ones, `count`
    // is 40.
    const last = shown.current;
    const { childId = null, mode = 'all' } = last?.data ?? {};
    const shownRows = last ? { childId, mode, count: last.count } : null;
    return synced.load(() => loadLog({ chosenMode, shown: shownRows }));
  });
  const { data } = load;
  // Compared by identity: as soon as `data` is another object, the further rows are ignored, with
  // no need to clear them.
  const more = data && further?.of === data ? further : null;
  const rows = data ? (more ? [...data.rows, ...more.rows] : data.rows) : [];
  const hasMore = (more ?? data)?.hasMore ?? false;
  useEffect(() => {
    shown.current = data && { data, count: rows.length };
  }, [data, rows.length]);

  // After an await, `loadMore` still sees the values of its own render. This gives it the present
  // ones.
  const latest = useLatest({ load, rows, hasMore });
  const fetching = useRef(false);
  const loadMore = useHandler(async () => {
    // The last row marks where the next page begins. The ref blocks a second call at once, where
    // state would change only with the next render and the same page could be added twice.
    const last = rows.at(-1);
    if (!data || !hasMore || !last || fetching.current) return;
    fetching.current = true;
    try {
      const next = await listLogsPage(data.childId, { mode: data.mode, before: last });
      // If the log was loaded again in the meantime, or is being loaded, these rows are outdated.
      const now = latest.current.load;
      if (now.data !== data || now.loading) return;
      // A full page counts as a sign of more. If it was in fact the last, the next fetch brings no
      // rows and ends the paging.
      setFurther({
        of: data,
        rows: [...(more?.rows ?? []), ...next],
        hasMore: next.length >= LOG_PAGE_SIZE,
      });
    } catch (error) {
      console.warn('[log]', error);
    } finally {
      // Released after a failure or a dropped page too, or no further page could ever be fetched.
      fetching.current = false;
    }
  });

  const reload = useHandler(load.reload);
  useReloads(reload, synced);
  return {
    load,
    rows,
    hasMore,
    loadMore,
    reload,
    chooseMode(mode: LogMode) {
      setChosenMode(mode);
      reload();
    },
  };
}

/** Loads the log again when it may have changed elsewhere, at the latest when the tab is opened. */
function useReloads(reload: () => void, synced: SyncedLoads): void {
  // `useCallback` keeps the effect from running again on each render while the tab has focus.
  useFocusEffect(useCallback(() => whenIdle(reload), [reload]));
  useNextDay(reload);
  useEffect(() => {
    const stops = [
      subscribeCurrentChild(reload),
      synced.follow(reload),
      subscribeLocalData(() => isGuestNow() && reload()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [reload, synced]);
}
