import { useEffect } from 'react';

import { onAppActive } from '@/platform/app-state';
import { subscribeSync } from '@/sync';

import { refreshReadingReminder, setReminderActive } from './reading-reminder';

/** Keeps the reminders up to date while `active`, which is undefined until the sign-in is known. */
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
