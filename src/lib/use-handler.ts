import { useState } from 'react';

import { useLatest } from './use-latest';

/** Returns the same function at every render. When called, it runs the newest `handler`. */
export function useHandler<A extends unknown[], R>(handler: (...args: A) => R) {
  const latest = useLatest(handler);
  const [stable] = useState(
    () =>
      (...args: A): R =>
        latest.current(...args),
  );
  return stable;
}
