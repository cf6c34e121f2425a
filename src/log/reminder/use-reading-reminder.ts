import { useEffect } from 'react';

import { onAppActive } from '@/platform/app-state';
import { subscribeSync } from '@/sync';

import { refreshReadingReminder, setReminderActive } from './reading-reminder';

/** Keeps the reminders up to date while somebody is signed in; undefined: not known yet. */
export function useReadingReminder(active: boolean | undefined): void {
  useEffect(() => {
    if (active === undefined) return;
    setReminderActive(active);
    if (!active) return;
    const stops = [
      onAppActive((inFront) => inFront && void refreshReadingReminder()),
      subscribeSync(({ running }) => !running && void refreshReadingReminder()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [active]);
}
