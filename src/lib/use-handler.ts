import { useState } from 'react';

import { useLatest } from './use-latest';

/** The same function at every drawing, which does what the newest one says. */
export function useHandler<A extends unknown[], R>(handler: (...args: A) => R) {
  const latest = useLatest(handler);
  const [stable] = useState(
    () =>
      (...args: A): R =>
        latest.current(...args),
  );
  return stable;
}
