import { type RefObject, useLayoutEffect, useRef } from 'react';

/** What the newest drawing passed, for handlers that are made once. */
export function useLatest<T>(value: T): RefObject<T> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
