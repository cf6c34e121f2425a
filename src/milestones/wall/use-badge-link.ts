import { useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { overlayBusy } from '@/ui/overlay';

const FIRST_MS = 420;
const AGAIN_MS = 150;
const TRIES = 12;

/** The badge that a link names. `forget` drops it once it has been looked for. */
export interface BadgeLinkTarget {
  id: string | undefined;
  forget: () => void;
}

/**
 * Opens the badge that a link names, once the page has come in, and gives open sheets a moment to
 * close first. The returned function calls this off, for a user who has tapped a badge meanwhile.
 */
export function useBadgeLink<T extends { id: string }>(
  { id, forget }: BadgeLinkTarget,
  badges: T[],
  open: (badge: T) => void,
): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const look = useHandler(() => {
    const badge = badges.find((one) => one.id === id);
    forget();
    if (!badge) return;
    let tries = 0;
    const tryIt = () => {
      tries += 1;
      if (overlayBusy() && tries <= TRIES) timer.current = setTimeout(tryIt, AGAIN_MS);
      else open(badge);
    };
    timer.current = setTimeout(tryIt, FIRST_MS);
  });
  useEffect(() => {
    if (id) look();
  }, [id, look]);
  useEffect(() => () => clearTimeout(timer.current), []);
  return () => clearTimeout(timer.current);
}
