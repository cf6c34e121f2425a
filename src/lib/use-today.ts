import { useEffect, useRef, useSyncExternalStore } from 'react';

import { onAppActive } from '@/platform/app-state';
import { lookAtTimeZone } from '@/platform/time-zone';

import { localDate } from './day';

const today = () => localDate();
const thisHour = () => new Date().setMinutes(0, 0, 0);

const LOOK_EVERY_MS = 60_000;

/** A page may also lie open over midnight or a journey, with nothing else that would draw it anew. */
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

/** Today's day: what tells of it is drawn anew on the next one, though nothing else has changed. */
export const useToday = (): string => useSyncExternalStore(onLook, today, today);

/** The hour that it is, for what greets by it. */
export const useHour = (): Date => new Date(useSyncExternalStore(onLook, thisHour, thisHour));

/** What was loaded as today's is yesterday's, once the phone has slept over it. */
export function useNextDay(reload: () => void): void {
  const today = useToday();
  const last = useRef(today);
  useEffect(() => {
    if (last.current !== today) reload();
    last.current = today;
  }, [today, reload]);
}
