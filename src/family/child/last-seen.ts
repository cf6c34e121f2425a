import { type UiStrings } from '@/strings';

const DAY_MS = 86_400_000;

/** The day on which a device was last used, as a parent says it. */
export function lastSeenDay(
  lastSeenAt: string,
  { settingsPage: t }: Pick<UiStrings, 'settingsPage'>,
): string {
  const day = lastSeenAt.slice(0, 10);
  const days = Math.round(
    (new Date().setHours(12, 0, 0, 0) - Date.parse(`${day}T12:00:00`)) / DAY_MS,
  );
  if (Number.isNaN(days)) return day;
  if (days <= 0) return t.childDevicesToday;
  return days === 1 ? t.childDevicesYesterday : t.childDevicesDaysAgo(days);
}
