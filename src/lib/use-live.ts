import { useEffect, useRef } from 'react';

import { currentScopeEpoch } from './scope';

/**
 * For work that may run several times at once. Call the function that this returns when a run
 * begins. It gives a function that returns true until the component is gone or the phone has
 * changed to another family. As in `useAction`, that decides about what is shown, never about what
 * is written.
 */
export function useLive(): () => () => boolean {
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);
  return () => {
    const epoch = currentScopeEpoch();
    return () => mounted.current && epoch === currentScopeEpoch();
  };
}
