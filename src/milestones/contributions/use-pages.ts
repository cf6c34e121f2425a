/*
 * Keeps the state of the contributions list: the chosen filter, the loaded page, a failure and
 * what the user waits for. The first focus shows the cached page while a fresh one loads; later
 * focuses reload as much as was loaded before. The ref holds what running requests must see at
 * once, without waiting for a render, above all the turn that tells a stale answer from a current
 * one.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';

import { CONTRIB_PAGE_SIZE, myContributions } from '@/api/contributions';
import { type ContributionsPage } from '@/api/wire/contributions';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';

import { cacheContributions, cachedContributions } from '../contribution-badges/page-cache';
import { nameShown } from './name-shown';

export type Filter = 'all' | 'pending' | 'effective';

const MOST_AT_ONCE = 100;

const statusOf = (filter: Filter) => (filter === 'all' ? null : filter);

/**
 * Loads as many contributions as the list has shown before, so that users keep their place in it.
 */
async function fetchFirst(
  filter: Filter,
  count: number,
  isWanted: () => boolean,
): Promise<ContributionsPage> {
  const status = statusOf(filter);
  // A count of 250 is fetched as 100, 100 and 50. If the request is no longer wanted, the loop
  // stops early and returns a partial page, which load then drops.
  let page = await myContributions({ status, limit: Math.min(count, MOST_AT_ONCE) });
  while (page.next && page.items.length < count && isWanted()) {
    const limit = Math.min(count - page.items.length, MOST_AT_ONCE);
    const { items, next } = await myContributions({ before: page.next, status, limit });
    page = { ...page, items: [...page.items, ...items], next };
  }
  return page;
}

/** The user's contributions, page by page. Only the answer to the newest request is shown. */
export function useContributionPages() {
  const begin = useLive();
  const [filter, setFilter] = useState<Filter>('all');
  const [page, setPage] = useState<ContributionsPage | null>(null);
  const [failed, setFailed] = useState(false);
  const [waits, setWaits] = useState<'refresh' | 'filter' | 'more' | null>(null);
  const run = useRef({ turn: 0, loaded: 0, seen: false, isFresh: false, asksMore: false });

  const load = async (of: Filter, keeps: boolean) => {
    // Raising the turn makes the answers of all requests begun earlier stale, including those of
    // loadMore.
    run.current.turn += 1;
    const { turn, loaded } = run.current;
    const isLive = begin();
    const isNewest = () => isLive() && turn === run.current.turn;
    const tellName = nameShown.ask();
    try {
      const count = keeps ? Math.max(CONTRIB_PAGE_SIZE, loaded) : CONTRIB_PAGE_SIZE;
      const fresh = await fetchFirst(of, count, isNewest);
      if (!isNewest()) return;
      // From now on a cached page that arrives late can't replace the fresh one.
      run.current.isFresh = true;
      run.current.loaded = fresh.items.length;
      setFailed(false);
      setPage(fresh);
      tellName(fresh);
      // The cache has no filter of its own, so a filtered page must not get into it.
      if (of === 'all') void cacheContributions(fresh, CONTRIB_PAGE_SIZE);
    } catch {
      if (isNewest()) setFailed(true);
    } finally {
      if (isNewest()) setWaits(null);
    }
  };

  const showKept = async () => {
    const isLive = begin();
    const tellName = nameShown.ask();
    const kept = await cachedContributions();
    if (!kept || !isLive() || run.current.isFresh) return;
    setPage(kept);
    tellName(kept);
  };

  const onFocus = useHandler(() => {
    const isBack = run.current.seen;
    run.current.seen = true;
    if (!isBack) void showKept();
    void load(filter, isBack);
  });
  useFocusEffect(useCallback(() => onFocus(), [onFocus]));

  const choose = (next: Filter) => {
    if (next === filter) return;
    // The old filter's length must not decide how much of the new list a later focus loads.
    run.current.loaded = 0;
    setFilter(next);
    setWaits('filter');
    // Clears the rows but keeps the rest of the page, such as the family. Without a next cursor,
    // loadMore does nothing until the new answer is there.
    setPage((was) => was && { ...was, items: [], next: null });
    void load(next, false);
  };

  const refresh = () => {
    setWaits('refresh');
    void load(filter, false);
  };

  const loadMore = async () => {
    // The flag is in the ref because two calls within one render would both see the old state.
    if (!page?.next || run.current.asksMore || waits === 'filter') return;
    run.current.asksMore = true;
    setWaits('more');
    const { turn } = run.current;
    const isLive = begin();
    const isNewest = () => isLive() && turn === run.current.turn;
    try {
      const { items, next } = await myContributions({
        before: page.next,
        status: statusOf(filter),
      });
      if (!isNewest()) return;
      run.current.loaded += items.length;
      setPage((was) => was && { ...was, items: [...was.items, ...items], next });
    } catch {
      // Scrolling to the end of the list asks again.
    } finally {
      // Reset even after a stale answer, or no further page could be asked for.
      run.current.asksMore = false;
      if (isNewest()) setWaits(null);
    }
  };

  return { filter, page, failed, waits, choose, refresh, loadMore };
}
