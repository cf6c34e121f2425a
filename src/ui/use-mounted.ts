import { startTransition, useEffect, useState } from 'react';

/** By then it opens, whatever else is being drawn. */
const LATEST_MS = 120;

/**
 * For what opens over a page: drawn piece by piece, so that no frame waits for all of it, and there
 * until it says that it has left. `atOnce` is for fields that have the focus from the start: some
 * browsers bring the keyboard only while they still answer the tap.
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
