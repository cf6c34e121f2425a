import { useEffect, useRef, useState } from 'react';

import { failureSlot } from './failure';
import { currentScopeEpoch } from './scope';
import { unfinished } from './unfinished';

export interface Action<A extends unknown[]> {
  run: (...args: A) => void;
  busy: boolean;
}

/**
 * Runs what a tap asks for: one run at a time, and a failure becomes a notice while what was typed
 * stays. In a list, `of` tells what a tap is about: those on other rows run side by side.
 *
 * `live()` turns false once the screen is gone or the family has changed, and decides about what is
 * shown: navigate and show results only while it is true. It never stands before a write. What was
 * asked for happens all the same; where a write follows a wait, `scopeGuard` keeps it from the next
 * family.
 */
export function useAction<A extends unknown[]>(
  act: (live: () => boolean, ...args: A) => Promise<unknown>,
  of?: (...args: A) => string,
): Action<A> {
  const [busy, setBusy] = useState(false);
  const running = useRef(new Set<string>());
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  const run = async (...args: A) => {
    const about = of?.(...args) ?? '';
    if (running.current.has(about)) return;
    running.current.add(about);
    setBusy(true);
    const epoch = currentScopeEpoch();
    const live = () => mounted.current && epoch === currentScopeEpoch();
    try {
      await unfinished(act(live, ...args));
    } catch (error) {
      if (epoch === currentScopeEpoch()) failureSlot.call(error);
    } finally {
      running.current.delete(about);
      if (mounted.current) setBusy(running.current.size > 0);
    }
  };
  return { run: (...args) => void run(...args), busy };
}
