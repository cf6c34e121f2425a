import { useEffect, useRef } from 'react';

import { currentScopeEpoch } from './scope';

/**
 * For work of which several runs may go on at once: call it when one begins. What it answers turns
 * false once the component is gone or the family has changed. As in `useAction`, it decides about
 * what is shown, never about what is written.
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
