import { useSyncExternalStore } from 'react';

import { onAppActive } from '@/platform/app-state';

import { localDate } from './day';

const today = () => localDate();

/** Today's day: what tells of it is drawn anew on the next one, though nothing else has changed. */
export const useToday = (): string => useSyncExternalStore(onAppActive, today, today);
