import { useEffect, useRef, useState } from 'react';

import { failureSlot } from './failure';
import { currentScopeEpoch } from './scope';
import { unfinished } from './unfinished';

export interface Action<A extends unknown[]> {
  run: (...args: A) => void;
  busy: boolean;
}

/**
 * Runs what a tap asks for, one run at a time. If it fails, a notice says so, and a form keeps what
 * the user has typed. In a list, `of` names the row of a tap, so that taps on different rows run
 * side by side.
 *
 * `live()` turns false once the screen is gone or the phone has changed to another family. Navigate
 * and show results only while it is true, but never make a write depend on it: a user who taps
 * "Save" and leaves the page still gets the change. If a write follows a wait, use `scopeGuard`, or
 * the change might reach that other family.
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
