/*
 * Gathers the data of the settings tab in one hook. Children, languages and reading counts come
 * from the phone through loadLocal; badges, replies and the family summary are fetched each time
 * the tab gains focus. The summary lives outside the hook, so it outlasts the screen and is shown
 * at once on the next visit. Failed requests leave usable values behind instead of throwing.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';

import { isGrownUp, useMyAccess } from '@/api/access';
import { fetchMyReports, myContributions } from '@/api/contributions';
import { getCurrentChildId, subscribeCurrentChild } from '@/api/current-child';
import { getLangPrefs } from '@/api/languages';
import { type AuthConfig } from '@/api/wire/auth';
import { type ContributionsPage, type FamilyBadges } from '@/api/wire/contributions';
import { currentScopeEpoch, onLocalScopeWiped, scopeEpoch, scopeGuard } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { cachedBadges } from '@/milestones/contribution-badges/family-badges';
import { listChildren } from '@/store/children';
import { getLogCountsByChild } from '@/store/reading-stats';
import { useLocalLoad } from '@/store/use-local-load';
import { subscribeSync, type SyncState } from '@/sync';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { receiveAuthConfig } from '../account/receive-auth-config';
import { getSeenReplies, isNewReply } from '../seen-replies';

/**
 * What the service has last said about the family's contributions. Forgotten when the family's data
 * is deleted from this phone.
 */
const summary = signal<ContributionsPage['family'] | null>(null);
onLocalScopeWiped(() => summary.set(null));

const loadLocal = async () => {
  const [children, langs, times, currentId] = await Promise.all([
    listChildren(),
    getLangPrefs(),
    getLogCountsByChild(),
    getCurrentChildId(),
  ]);
  // Each listed child gets an entry, with 0 if nothing has been logged, and counts of children not
  // in the list are dropped.
  return {
    children,
    langs,
    currentId,
    times: new Map(children.map(({ id }) => [id, times.get(id) ?? 0])),
  };
};

/** How many of the user's own reports are still open, and how many have a new reply. */
interface Replies {
  /**
   * Null means unknown: not asked yet, not asked at all, or the request failed. Zero means that
   * none is open.
   */
  open: number | null;
  fresh: number;
}

/**
 * Feedback with a reply no longer counts as open even if its status still says so, while a
 * complaint goes by its status alone. New replies are counted for feedback only.
 */
async function countReplies(): Promise<Replies> {
  const { feedback, complaints } = await fetchMyReports();
  const seen = await getSeenReplies();
  const waiting = feedback.filter(({ status, reply }) => status === 'open' && !reply);
  const undecided = complaints.filter(({ status }) => status === 'open');
  return {
    open: waiting.length + undecided.length,
    fresh: feedback.filter((item) => isNewReply(item, seen)).length,
  };
}

/** Everything that the settings tab shows, from the phone and from the service. */
export function useSettingsData() {
  const asksService = isGrownUp(useMyAccess());
  const local = useLocalLoad(loadLocal);
  useReloadOnReturn(local.reload);
  // The choice made while the hook is mounted. It goes before the stored one, but only if that
  // child is in the loaded list.
  const [chosenId, setChosenId] = useState<string | null>(null);
  useEffect(() => subscribeCurrentChild(setChosenId), []);

  const [config, setConfig] = useState<AuthConfig | null>(null);
  useEffect(() => receiveAuthConfig(setConfig), []);

  const [badges, setBadges] = useState<FamilyBadges | null>(null);
  const [replies, setReplies] = useState<Replies>({ open: null, fresh: 0 });
  // Starts as true if a summary is left from an earlier visit, as there is something to show
  // already.
  const [asked, setAsked] = useState(summary.get() !== null);
  const scope = useSignal(scopeEpoch);
  useFocusEffect(
    useCallback(() => {
      // The phone has just changed to another family. This runs again for that one.
      if (scope !== currentScopeEpoch()) return;
      const guard = scopeGuard();
      guard(cachedBadges()).then(setBadges, () => undefined);
      // Nothing will be requested, so asked is set right here; otherwise the screen would wait for
      // an answer that never comes.
      if (!asksService) {
        setReplies((before) => ({ ...before, open: null }));
        setAsked(true);
        return;
      }
      // A failure resets the open count but keeps the last number of new replies.
      guard(countReplies()).then(setReplies, () =>
        setReplies((before) => ({ ...before, open: null })),
      );
      // A failure keeps the last summary. asked turns true either way.
      guard(myContributions({ limit: 1, settle: false }))
        .then(
          ({ family }) => summary.set(family),
          () => undefined,
        )
        .finally(() => setAsked(true));
    }, [asksService, scope]),
  );

  const [syncState, setSyncState] = useState<SyncState | null>(null);
  // Listens only while the tab has focus; the last state stays when it loses it.
  useFocusEffect(useCallback(() => subscribeSync(setSyncState), []));

  const children = local.data?.children ?? [];
  const isThere = (id: string | null) => children.some((child) => child.id === id);
  return {
    children,
    times: local.data?.times ?? new Map<string, number>(),
    currentId: isThere(chosenId) ? chosenId : (local.data?.currentId ?? null),
    childrenLoaded: !!local.data,
    langs: local.data?.langs ?? null,
    config,
    badges,
    replies,
    summary: useSignal(summary),
    /** The service has answered or can't be reached, or isn't asked at all. */
    asked,
    syncState,
    reloadChildren: local.reload,
  };
}

export type SettingsData = ReturnType<typeof useSettingsData>;
