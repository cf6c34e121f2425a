import { diffDays, localDate } from '@/lib/day';
import { type UiStrings } from '@/strings';

/** The day on which a device was last used, as a parent says it. */
export function lastSeenDay(
  lastSeenAt: string,
  { settingsPage: t }: Pick<UiStrings, 'settingsPage'>,
): string {
  const days = diffDays(lastSeenAt, localDate());
  if (Number.isNaN(days)) return lastSeenAt.slice(0, 10);
  if (days <= 0) return t.childDevicesToday;
  return days === 1 ? t.childDevicesYesterday : t.childDevicesDaysAgo(days);
}
