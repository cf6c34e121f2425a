import { useLayoutEffect, useState } from 'react';
import { useReducedMotion } from 'react-native-reanimated';

/** In browsers, an animation takes over whatever it doesn't name from the view's last animation. */
const ONCE = { animationIterationCount: 1, animationDirection: 'normal' } as const;

/**
 * The style of a view that moves without end while `active`. `ending` describes how the view comes to
 * rest from where it is after `movedMs`, since nobody else knows how far the platform has moved it.
 */
export function useEndless<Moving, Ending extends object>(
  active: boolean,
  moving: Moving,
  ending: (movedMs: number) => Ending,
) {
  const moves = !useReducedMotion();
  const [last, setLast] = useState<(Ending & typeof ONCE) | null>(null);
  useLayoutEffect(() => {
    if (!active) return;
    const begun = Date.now();
    return () => setLast({ ...ONCE, ...ending(Date.now() - begun) });
  }, [active, ending]);
  return moves && (active ? moving : last);
}
