import { useEffect, useRef, useSyncExternalStore } from 'react';

import { onAppActive } from '@/platform/app-state';
import { lookAtTimeZone } from '@/platform/time-zone';

import { localDate } from './day';

const today = () => localDate();
const thisHour = () => new Date().setMinutes(0, 0, 0);

const LOOK_EVERY_MS = 60_000;

/**
 * Calls `look` when the app comes to the front, and every minute: a page may lie open over midnight
 * or a journey, and nothing else would then draw it again.
 */
function onLook(look: () => void): () => void {
  const leave = onAppActive(look);
  const timer = setInterval(() => {
    lookAtTimeZone();
    look();
  }, LOOK_EVERY_MS);
  return () => {
    leave();
    clearInterval(timer);
  };
}

/** Today's date. The component is drawn again when the next day begins. */
export const useToday = (): string => useSyncExternalStore(onLook, today, today);

/** The present hour, for greetings that depend on it. */
export const useHour = (): Date => new Date(useSyncExternalStore(onLook, thisHour, thisHour));

/** Calls `reload` when another day has begun, for pages that have loaded something as today's. */
export function useNextDay(reload: () => void): void {
  const today = useToday();
  const last = useRef(today);
  useEffect(() => {
    if (last.current !== today) reload();
    last.current = today;
  }, [today, reload]);
}
