/*
 * Draws nothing; it watches the app's state and calls `maybeRequestReview` once a request is armed
 * and the app has stayed quiet for `QUIET_MS`.
 */
import { useSegments } from 'expo-router';
import { useEffect, useState } from 'react';

import { subscribeCelebrating } from '@/lib/celebrating';
import { useSignal } from '@/lib/signal';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { useOverlayCount } from '@/ui/overlay';

import { armedAt, maybeRequestReview, noteFirstUse } from '@/jobs/review-ask';

const QUIET_MS = 2000;
const BUSY_PAGES = new Set(['scan', 'coread']);
const warn = (error: unknown) => console.warn('[review]', error);

/** Asks for a review in the phone's store, after a happy moment and once the user isn't busy. */
export function StoreReviewHost() {
  // The first part of the current route, compared with `BUSY_PAGES`; an empty route gives an empty
  // string.
  const area: string = useSegments()[0] ?? '';
  const isArmed = useSignal(armedAt) > 0;
  const overlays = useOverlayCount();
  const [active, setActive] = useState(isAppActive);
  const [celebrating, setCelebrating] = useState(false);
  useEffect(() => void noteFirstUse().catch(warn), []);
  useEffect(() => onAppActive(setActive), []);
  useEffect(() => subscribeCelebrating(setCelebrating), []);

  const isQuiet = isArmed && active && !BUSY_PAGES.has(area) && overlays === 0 && !celebrating;
  // Any disturbance clears the timer, and the wait starts anew: an overlay that opens after 1500
  // ms cancels the request, and once it closes the full 2000 ms have to pass again.
  useEffect(() => {
    if (!isQuiet) return;
    const timer = setTimeout(() => void maybeRequestReview().catch(warn), QUIET_MS);
    return () => clearTimeout(timer);
  }, [isQuiet]);
  return null;
}
