import { useEffect } from 'react';

import { onLocalScopeWiped } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { subscribeLocalData } from '@/store/local-changes';
import { countShelfBooks } from '@/store/shelf';

import { type FirstSyncFacts, useFirstSyncFacts } from './first-sync';

/** With fewer books than this, the app first suggests putting more on the shelf. */
export const STOCK_FIRST_BELOW = 5;

const count = signal<number | null>(null);
let running = false;
let again = false;

async function recount(): Promise<void> {
  again = true;
  if (running) return;
  running = true;
  while (again) {
    again = false;
    const found = await countShelfBooks().catch(() => null);
    if (found !== null) count.set(found);
  }
  running = false;
}

/** Tabs call this when they have loaded their data. */
export const refreshShelfCount = (): void => void recount();

// A small shelf is counted again after each change of the family's data. With more books, nobody
// needs the exact number at once.
subscribeLocalData(() => {
  if ((count.get() ?? 0) < STOCK_FIRST_BELOW) refreshShelfCount();
});

onLocalScopeWiped(() => {
  count.set(null);
  refreshShelfCount();
});

/** Null until the books have been counted. */
export function useShelfCount(): number | null {
  useEffect(() => {
    if (count.get() === null) refreshShelfCount();
  }, []);
  return useSignal(count);
}

interface KnownShelfCount {
  count: number | null;
  /** Whether the first sync may still bring more books. */
  unknown: boolean;
}

/**
 * What is known of the number of books during the first sync. If there are `threshold` already, it
 * doesn't matter whether more will come.
 */
export function knownShelfCount(
  count: number | null,
  { syncPending, overview }: FirstSyncFacts,
  threshold: number,
): KnownShelfCount {
  if ((count ?? 0) >= threshold) return { count, unknown: false };
  if (overview) return { count: Math.max(count ?? 0, overview.shelf), unknown: false };
  return { count, unknown: syncPending };
}

export const useKnownShelfCount = (threshold: number): KnownShelfCount =>
  knownShelfCount(useShelfCount(), useFirstSyncFacts(), threshold);
