import { useEffect } from 'react';

import { isRecent } from '@/lib/is-recent';
import { signal, useSignal } from '@/lib/signal';

/** How long a system alert takes to go; the next sheet or page waits for it. */
export const ALERT_EXIT_MS = 350;
const QUIET_TAIL_MS = 120;

/** How many sheets and other layers are open over the page. */
const open = signal(0);
let lastClosedAt = 0;

export const overlayCount = open.get;
export const onOverlayCount = open.subscribe;
export const useOverlayCount = () => useSignal(open);

/** Whether a layer is open over the page. Also true for a moment after the last one has closed. */
export const overlayBusy = () => open.get() > 0 || isRecent(lastClosedAt, QUIET_TAIL_MS);

export function pushOverlay(): () => void {
  open.set(open.get() + 1);
  let released = false;
  return () => {
    if (released) return;
    released = true;
    if (open.get() === 1) lastClosedAt = Date.now();
    open.set(open.get() - 1);
  };
}

/** Counts the calling component as an overlay while `active`. */
export function useOverlayLock(active: boolean): void {
  useEffect(() => (active ? pushOverlay() : undefined), [active]);
}

export const afterSystemAlert = (then: () => void): void => void setTimeout(then, ALERT_EXIT_MS);
