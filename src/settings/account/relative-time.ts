import { type UiStrings } from '@/strings';

const MINUTE_MS = 60_000;
const HOUR = 60;
const DAY = 24 * HOUR;

function minutesSince(at: string, agoSeconds: number | null | undefined): number {
  if (Number.isFinite(agoSeconds)) return Math.floor(Math.max(0, agoSeconds!) / 60);
  return Math.floor((Date.now() - Date.parse(at.replace(' ', 'T'))) / MINUTE_MS);
}

/**
 * How long ago something was. `agoSeconds` is the service's own count. It is preferred, since the
 * phone's clock may be wrong.
 */
export function timeAgo(
  at: string,
  agoSeconds: number | null | undefined,
  { sessionsPage: t }: Pick<UiStrings, 'sessionsPage'>,
): string {
  const minutes = minutesSince(at, agoSeconds);
  if (Number.isNaN(minutes)) return at.slice(0, 16);
  if (minutes < 2) return t.justNow;
  if (minutes < HOUR) return t.minutesAgo(minutes);
  return minutes < DAY
    ? t.hoursAgo(Math.floor(minutes / HOUR))
    : t.daysAgo(Math.floor(minutes / DAY));
}
