import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

import { fetchSchoolCandidates } from '@/api/plans';
import { notify } from '@/capsule';
import { onLaterSync } from '@/jobs/on-synced';
import { isRecent } from '@/lib/is-recent';
import { currentScopeEpoch } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

import { useKeptLoad } from '../lanes/use-kept-load';
import {
  cachedCandidates,
  type Candidate,
  candidatesIn,
  keepCandidates,
  listUnreadAtHome,
  withBooks,
} from './candidates';

const FRESH_MS = 30 * 60_000;

interface CandidateOptions {
  childId: string | null;
  count: number;
  /** Changes when the tab has loaded again. */
  reloadKey: number;
  /** Changes when the user has changed settings that decide about the next books. */
  candKey: number;
}

interface Held {
  of: string | null;
  entries: Candidate[] | null;
  offline: boolean;
}

/** Next books for a child that reads alone: those known from before at once, then the newest. */
export function useCandidates({ childId, count, reloadKey, candKey }: CandidateOptions) {
  const [held, setHeld] = useState<Held>({ of: childId, entries: null, offline: false });
  const [shuffling, setShuffling] = useState(false);
  const state = useRef({ turn: 0, running: 0, at: 0 });
  // The candidates are kept for a while, and the service may not know the latest readings. So books
  // that the child has read since, or that have left the shelf, are left out here.
  const waiting = useKeptLoad(() => listUnreadAtHome(childId), childId ?? '', reloadKey);
  const current = held.of === childId ? held : { of: childId, entries: null, offline: false };
  const left = current.entries?.filter(({ book_id }) => waiting.data?.has(book_id) ?? true) ?? null;
  const areAllGone = !!current.entries?.length && left?.length === 0;

  const fetch = useHandler(async ({ skip = [] as string[], tells = false } = {}) => {
    const own = state.current;
    const turn = ++own.turn;
    const epoch = currentScopeEpoch();
    const isNewest = () => turn === own.turn && epoch === currentScopeEpoch();
    const before = new Set(current.entries?.map(({ book_id }) => book_id));
    own.running += 1;
    try {
      if (tells) await syncFresh().catch(() => null);
      const items = candidatesIn((await fetchSchoolCandidates(childId, skip, count)).items);
      if (!isNewest()) return;
      await keepCandidates(childId, items);
      const entries = await withBooks(items);
      if (!isNewest()) return;
      own.at = Date.now();
      setHeld({ of: childId, entries, offline: false });
      if (tells) tellChange(entries.filter(({ book_id }) => !before.has(book_id)).length);
    } catch {
      if (!isNewest() || skip.length > 0) return;
      const items = await cachedCandidates(childId);
      const entries = await withBooks(items);
      if (isNewest()) setHeld({ of: childId, entries, offline: items.length === 0 });
    } finally {
      own.running -= 1;
    }
  });

  useEffect(() => {
    const own = state.current;
    own.at = 0;
    let isShown = true;
    void cachedCandidates(childId)
      .then(withBooks)
      .then((entries) => {
        if (isShown && entries.length > 0 && own.at === 0)
          setHeld((was) =>
            was.of === childId && was.entries ? was : { of: childId, entries, offline: false },
          );
      });
    // Answers still on their way are for the child that was shown before, and are dropped.
    return () => {
      isShown = false;
      own.turn += 1;
    };
  }, [childId]);
  useEffect(() => void fetch(), [childId, count, fetch]);

  const freshen = useHandler(() => {
    const { running, at } = state.current;
    if (running === 0 && (areAllGone || !isRecent(at, FRESH_MS))) void fetch();
  });
  useEffect(freshen, [reloadKey, freshen]);
  // The service proposes the same books again until it knows that they have been read or have left
  // the shelf. So a sync comes first.
  useEffect(() => {
    if (areAllGone) void syncFresh().then(freshen);
  }, [areAllGone, freshen]);
  // A sync that succeeds shows that the service can be reached: a chance to replace old candidates.
  useFocusEffect(useCallback(() => onLaterSync(freshen), [freshen]));

  // When the tab has loaded again, the books are loaded again, too: their covers may have changed.
  const readBooks = useHandler(async () => {
    const { entries } = current;
    if (!entries) return;
    const now = await withBooks(entries);
    setHeld((was) => (was.entries === entries ? { ...was, entries: now } : was));
  });
  useEffect(() => void readBooks(), [reloadKey, readBooks]);

  const seenKey = useRef(candKey);
  useEffect(() => {
    if (seenKey.current === candKey) return;
    seenKey.current = candKey;
    void fetch({ tells: true });
  }, [candKey, fetch]);

  return {
    entries: left,
    offline: current.offline,
    refresh() {
      waiting.reload();
      void fetch();
    },
    shuffling,
    async shuffle() {
      if (shuffling || !current.entries) return;
      setShuffling(true);
      await fetch({ skip: current.entries.map(({ book_id }) => book_id) });
      setShuffling(false);
    },
  };
}

function tellChange(count: number): void {
  const { school: t } = currentStrings().planPage;
  const route = '/(tabs)/plan';
  if (count > 0) notify(t.candsChanged(count), { tone: 'success', route });
  else notify(t.candsSame, { route });
}
