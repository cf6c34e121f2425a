import { useLayoutEffect, useState } from 'react';
import { useReducedMotion } from 'react-native-reanimated';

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
  const [last, setLast] = useState<Ending | null>(null);
  useLayoutEffect(() => {
    if (!active) return;
    const begun = Date.now();
    return () => setLast(ending(Date.now() - begun));
  }, [active, ending]);
  return moves && (active ? moving : last);
}
