import { useEffect, useRef, useSyncExternalStore } from 'react';

import { onAppActive } from '@/platform/app-state';

import { localDate } from './day';

const today = () => localDate();

/** Today's day: what tells of it is drawn anew on the next one, though nothing else has changed. */
export const useToday = (): string => useSyncExternalStore(onAppActive, today, today);

/** What was loaded as today's is yesterday's, once the phone has slept over it. */
export function useNextDay(reload: () => void): void {
  const today = useToday();
  const last = useRef(today);
  useEffect(() => {
    if (last.current !== today) reload();
    last.current = today;
  }, [today, reload]);
}
