import { useState } from 'react';

import { scrollDrag } from '@/platform/scroll-drag';

/** After this long without a scroll event, the view is at rest. */
export const SCROLL_REST_MS = 160;

/** Tells whether the user moves the scroll view, by dragging it or by a fling, and not the app. */
function userScroll() {
  let held = false;
  let driven = false;
  let resting: ReturnType<typeof setTimeout> | undefined;
  const rest = () => {
    clearTimeout(resting);
    resting = setTimeout(() => void (driven = held), SCROLL_REST_MS);
  };
  return {
    isDriven: () => driven,
    scrolled: rest,
    handlers: scrollDrag({
      begin: () => void (held = driven = true),
      end: () => {
        held = false;
        rest();
      },
    }),
  };
}

export const useUserScroll = () => useState(userScroll)[0];
