import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Holds the value of the newest render, for handlers that are created only once. */
export function useLatest<T>(value: T): RefObject<T> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
