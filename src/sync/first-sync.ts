import { useEffect, useState } from 'react';

import { useMyAccess } from '@/api/access';
import { type FamilyOverview, useFamilyOverview } from '@/api/family-overview';
import { useIsGuest } from '@/api/guest';
import { onLocalScopeWiped } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { kvGet } from '@/store/kv';

import { waitForSyncIdle } from './engine';
import { LAST_SYNCED_AT, subscribeSync, type SyncState } from './state';

/*
 * A phone that has just signed in is empty until its first sync has ended. Until then no tab may say
 * that there is nothing.
 */

/** Whether this phone has ever synced this family; null until that has been read. */
const syncedBefore = signal<boolean | null>(null);
let reading = false;

async function readSyncedBefore(): Promise<void> {
  if (reading || syncedBefore.get() !== null) return;
  reading = true;
  const at = await kvGet(LAST_SYNCED_AT).catch(() => null);
  reading = false;
  if (syncedBefore.get() === null) syncedBefore.set(!!at);
}

onLocalScopeWiped(() => syncedBefore.set(false));

interface SyncFacts {
  isGuest: boolean;
  syncedBefore: boolean | null;
  /** Null until it is known. */
  state: Pick<SyncState, 'running' | 'lastSyncedAt' | 'error'> | null;
}

/**
 * Whether the first sync may soon bring what is missing. False after a failure until the next try,
 * since it may take long until one succeeds.
 */
export function isSyncPending({ isGuest, syncedBefore, state }: SyncFacts): boolean {
  if (isGuest || state?.lastSyncedAt || syncedBefore) return false;
  return !state || state.running || !state.error;
}

export interface FirstSyncFacts {
  syncPending: boolean;
  /** What the family has, as the service has counted it. Null if unknown, or once a sync is done. */
  overview: FamilyOverview | null;
}

interface FirstSync extends FirstSyncFacts {
  /** Why the first sync has failed, for the user. Null while it is tried again. */
  error: string | null;
}

export function useFirstSyncFacts(): FirstSync {
  const isGuest = useIsGuest();
  const before = useSignal(syncedBefore);
  const overview = useFamilyOverview();
  const [state, setState] = useState<SyncState | null>(null);
  useEffect(() => void readSyncedBefore(), []);
  useEffect(() => subscribeSync(setState), []);
  const isHere = isGuest || before || state?.lastSyncedAt;
  return {
    syncPending: isSyncPending({ isGuest, syncedBefore: before, state }),
    overview: isHere ? null : overview,
    error: isHere || state?.running ? null : (state?.error ?? null),
  };
}

/**
 * Whether a page must not say yet that there is nothing, because a sync may still bring something.
 * That is still so after the first sync has failed, unless the service says that the family has
 * nothing, or the user still waits to be let into the family.
 */
export function useAwaitingFirstSync(): boolean {
  const { pending } = useMyAccess();
  const { syncPending, overview, error } = useFirstSyncFacts();
  const mayHave = overview
    ? Object.values(overview).some((count) => count > 0)
    : error !== null && !pending;
  return syncPending || mayHave;
}

const LONGEST_WAIT_MS = 10_000;

/**
 * If this phone has never synced, waits until the running sync has ended, but no longer than a
 * parent has patience.
 */
export async function waitForFirstSync(): Promise<void> {
  if (!(await kvGet(LAST_SYNCED_AT))) await waitForSyncIdle(LONGEST_WAIT_MS);
}

/**
 * For a phone without children, for example: whether the family certainly has none, either. After a
 * first sync that failed, only the service's count tells.
 */
const isKnownToBeNone = (
  { syncPending, overview, error }: FirstSync,
  what: keyof FamilyOverview,
) => (overview ? overview[what] === 0 : !syncPending && !error);

interface NoChildFacts {
  noChild: boolean;
  /** No child is here yet, but the first sync may bring one. */
  childUnknown: boolean;
  awaitingSync: boolean;
}

export function useNoChild(): NoChildFacts {
  const { pending, hasChild } = useMyAccess();
  const facts = useFirstSyncFacts();
  const isKnown = isKnownToBeNone(facts, 'children');
  const awaitingSync = useAwaitingFirstSync();
  const childless = !pending && !hasChild;
  return {
    noChild: childless && isKnown,
    childUnknown: childless && !isKnown && facts.syncPending,
    awaitingSync,
  };
}

export function useLogsKnown(): boolean {
  const facts = useFirstSyncFacts();
  return !facts.syncPending || isKnownToBeNone(facts, 'logs');
}
