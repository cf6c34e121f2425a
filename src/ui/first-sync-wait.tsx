import { type ReactNode } from 'react';

import { sync } from '@/sync';
import { useAwaitingFirstSync, useFirstSyncFacts } from '@/sync/first-sync';

import { PageState } from './page-state';

interface FirstSyncWaitProps {
  /** Something has come, or nothing is looked for that could. */
  unless?: boolean;
  children: ReactNode;
}

/** Around what is said while there is nothing: once the first sync has failed, why, with a way to try again. */
export function FirstSyncWait({ unless = false, children }: FirstSyncWaitProps) {
  const awaitsSync = useAwaitingFirstSync();
  const { error } = useFirstSyncFacts();
  if (unless || !awaitsSync || !error) return children;
  const failed = { data: undefined, loading: false, error, reload: () => void sync() };
  return <PageState of={failed} embedded />;
}
