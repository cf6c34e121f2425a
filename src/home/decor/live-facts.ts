import { useEffect, useState, useSyncExternalStore } from 'react';

import { capsuleWillSplit, subscribeCapsule, useGuideArrowBlocked } from '@/capsule';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { followReducedMotion } from '@/platform/reduced-motion';

/** Whether pictures may move: while the app is in front, unless the phone is set to less motion. */
export function useMayPlay(): boolean {
  const active = useSyncExternalStore(onAppActive, isAppActive, isAppActive);
  const [reduced, setReduced] = useState(true);
  useEffect(() => followReducedMotion(setReduced), []);
  return active && !reduced;
}

/** Whether the place beside the capsule is needed, for example for a notice or a second button. */
export function useCapsuleSpreads(): boolean {
  const splits = useSyncExternalStore(subscribeCapsule, capsuleWillSplit, capsuleWillSplit);
  return useGuideArrowBlocked() || splits;
}
