import { useEffect, useRef, useState } from 'react';

import { failureSlot } from './failure';
import { currentScopeEpoch } from './scope';

export interface Action<A extends unknown[]> {
  run: (...args: A) => void;
  busy: boolean;
}

/**
 * Runs what a tap asks for: one run at a time, and a failure becomes a notice while what was typed
 * stays. `live()` turns false once the screen is gone or the family has changed: navigate and show
 * results only while it is true.
 */
export function useAction<A extends unknown[]>(
  act: (live: () => boolean, ...args: A) => Promise<unknown>,
): Action<A> {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  const run = async (...args: A) => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    const epoch = currentScopeEpoch();
    const live = () => mounted.current && epoch === currentScopeEpoch();
    try {
      await act(live, ...args);
    } catch (error) {
      if (epoch === currentScopeEpoch()) failureSlot.call(error);
    } finally {
      running.current = false;
      if (mounted.current) setBusy(false);
    }
  };
  return { run: (...args) => void run(...args), busy };
}
