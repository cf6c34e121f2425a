import { useState } from 'react';

import { scrollDrag } from '@/platform/scroll-drag';

/** No scroll event for so long: it rests. */
export const SCROLL_REST_MS = 160;

/** Whether a finger moves the scroll view, or a fling that it left. */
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
