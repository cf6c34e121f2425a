import { useState } from 'react';
import { cubicBezier } from 'react-native-reanimated';

/** Beside the window to the left, in it, or beside it to the right. */
export type TabPlace = -1 | 0 | 1;

const EASE_OUT = cubicBezier(1 / 3, 1, 2 / 3, 1);

/** Moves a tab to its place. The platform does this by itself, and React draws nothing. */
export function useTabSlide(place: TabPlace) {
  const [moved, setMoved] = useState({ to: place, isSeen: false });
  // A tab that only moves from one side of the window to the other must not be seen crossing it.
  if (moved.to !== place) setMoved({ to: place, isSeen: place === 0 || moved.to === 0 });
  return {
    transform: [{ translateX: `${place * 100}%` as const }],
    transitionProperty: 'transform' as const,
    transitionDuration: moved.isSeen ? 260 : 0,
    transitionTimingFunction: EASE_OUT,
  };
}
