import { useState } from 'react';

import { isRecent } from '@/lib/is-recent';
import { useHandler } from '@/lib/use-handler';

const LONGEST_GAP_MS = 1000;
const STEADY_MS = 1200;
const BETWEEN_HINTS_MS = 8000;
const AFTER_BOOK_MS = 2500;

interface NonBookHint {
  /** The camera has seen a code that can name a book. */
  book: () => void;
  notBook: () => void;
}

/**
 * Tells the user when the camera keeps looking at a code that names no book. `show` answers false
 * where the page can't show the hint just now.
 */
export function nonBookHint(show: () => boolean): NonBookHint {
  let view: { since: number; last: number } | null = null;
  let shownAt = 0;
  let bookAt = 0;
  return {
    book() {
      bookAt = Date.now();
      view = null;
    },
    notBook() {
      const now = Date.now();
      if (!view || now - view.last > LONGEST_GAP_MS) {
        view = { since: now, last: now };
        return;
      }
      view.last = now;
      const isDue =
        now - view.since >= STEADY_MS &&
        !isRecent(shownAt, BETWEEN_HINTS_MS, now) &&
        !isRecent(bookAt, AFTER_BOOK_MS, now);
      if (isDue && show()) shownAt = now;
    },
  };
}

export function useNonBookCodeHint(show: () => boolean): NonBookHint {
  const latest = useHandler(show);
  return useState(() => nonBookHint(latest))[0];
}
