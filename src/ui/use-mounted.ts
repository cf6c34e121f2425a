import { startTransition, useEffect, useState } from 'react';

/** After this time, everything is drawn in one go, so that a sheet opens even on a busy phone. */
const LATEST_MS = 120;

/**
 * For sheets and other things that open over a page. They are drawn piece by piece, so that no
 * frame has to wait for the whole, and stay until they call `leave`. `atOnce` draws them in one go.
 * It is for sheets with a field that has the focus from the start: some browsers open the keyboard
 * only while they still handle the tap.
 */
export function useMounted(visible: boolean, atOnce = false) {
  const [mounted, setMounted] = useState(false);
  if (visible && atOnce && !mounted) setMounted(true);
  useEffect(() => {
    if (!visible || mounted) return;
    startTransition(() => setMounted(true));
    const timer = setTimeout(() => setMounted(true), LATEST_MS);
    return () => clearTimeout(timer);
  }, [visible, mounted]);
  return { mounted, leave: () => setMounted(false) };
}
