import { startTransition, useEffect, useState } from 'react';

/** By then it opens, whatever else is being drawn. */
const LATEST_MS = 120;

/**
 * For what opens over a page: drawn piece by piece, so that no frame waits for all of it, and there
 * until it says that it has left.
 */
export function useMounted(visible: boolean) {
  const [mounted, setMounted] = useState(false);
  useEffect(() => {
    if (!visible || mounted) return;
    startTransition(() => setMounted(true));
    const timer = setTimeout(() => setMounted(true), LATEST_MS);
    return () => clearTimeout(timer);
  }, [visible, mounted]);
  return { mounted, leave: () => setMounted(false) };
}
