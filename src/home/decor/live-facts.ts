import { useEffect, useState, useSyncExternalStore } from 'react';

import { capsuleWillSplit, subscribeCapsule, useGuideArrowBlocked } from '@/capsule';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { followReducedMotion } from '@/platform/reduced-motion';

/** Pictures move while somebody can see them and has not asked for rest. */
export function useMayPlay(): boolean {
  const active = useSyncExternalStore(onAppActive, isAppActive, isAppActive);
  const [reduced, setReduced] = useState(true);
  useEffect(() => followReducedMotion(setReduced), []);
  return active && !reduced;
}

/** Whether something else needs the place beside the capsule. */
export function useCapsuleSpreads(): boolean {
  const splits = useSyncExternalStore(subscribeCapsule, capsuleWillSplit, capsuleWillSplit);
  return useGuideArrowBlocked() || splits;
}
