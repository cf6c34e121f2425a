import { useState } from 'react';
import { cubicBezier } from 'react-native-reanimated';

/** Beside the window to the left, in it, or beside it to the right. */
export type TabPlace = -1 | 0 | 1;

const EASE_OUT = cubicBezier(1 / 3, 1, 2 / 3, 1);

/** Moves a tab to its place; the platform does it alone, without drawing anything anew. */
export function useTabSlide(place: TabPlace) {
  const [moved, setMoved] = useState({ to: place, isSeen: false });
  // Between two others, a tab changes sides unseen.
  if (moved.to !== place) setMoved({ to: place, isSeen: place === 0 || moved.to === 0 });
  return {
    transform: [{ translateX: `${place * 100}%` as const }],
    transitionProperty: 'transform' as const,
    transitionDuration: moved.isSeen ? 260 : 0,
    transitionTimingFunction: EASE_OUT,
  };
}
