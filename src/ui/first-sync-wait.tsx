import { type ReactNode } from 'react';

import { sync } from '@/sync';
import { useAwaitingFirstSync, useFirstSyncFacts } from '@/sync/first-sync';

import { PageState } from './page-state';

interface FirstSyncWaitProps {
  /**
   * Set when the content doesn't depend on the first sync, for example because there is something
   * to show already.
   */
  unless?: boolean;
  children: ReactNode;
}

/**
 * Stands around statements such as "no books yet". When a new phone's first sync has failed, it
 * says why instead, and offers to try again.
 */
export function FirstSyncWait({ unless = false, children }: FirstSyncWaitProps) {
  const awaitsSync = useAwaitingFirstSync();
  const { error } = useFirstSyncFacts();
  if (unless || !awaitsSync || !error) return children;
  const failed = { data: undefined, loading: false, error, reload: () => void sync() };
  return <PageState of={failed} embedded />;
}
