/**
 * Days are texts (`YYYY-MM-DD`) in the phone's time zone, timestamps are `YYYY-MM-DD HH:MM:SS`.
 * Arithmetic on days runs in UTC, so that no clock change ever moves one. Functions that take a day
 * take a timestamp too.
 */
const DAY_MS = 86_400_000;

const two = (n: number) => String(n).padStart(2, '0');

export const localDate = (at = new Date()): string =>
  `${at.getFullYear()}-${two(at.getMonth() + 1)}-${two(at.getDate())}`;

export const localDateTime = (at = new Date()): string =>
  `${localDate(at)} ${two(at.getHours())}:${two(at.getMinutes())}:${two(at.getSeconds())}`;

/** Year, month and day as written; three times NaN for what is not a day. */
function numbersOf(day: string): [number, number, number] {
  const [y, m, d, ...more] = day
    .slice(0, 10)
    .split('-')
    .map((part) => (part.trim() ? Number(part) : NaN));
  return y === undefined || m === undefined || d === undefined || more.length > 0
    ? [NaN, NaN, NaN]
    : [y, m, d];
}

function utc(day: string): number {
  const [y, m, d] = numbersOf(day);
  return Date.UTC(y, m - 1, d);
}

export function addDays(day: string, days: number): string {
  const at = new Date(utc(day) + days * DAY_MS);
  return `${at.getUTCFullYear()}-${two(at.getUTCMonth() + 1)}-${two(at.getUTCDate())}`;
}

/** Days from a to b, negative when b is earlier. */
export const diffDays = (a: string, b: string): number => Math.round((utc(b) - utc(a)) / DAY_MS);

/** A reading that is logged later than on the next day doesn't count for the streak. */
export const countsForStreak = (readAt: string, loggedAt?: string | null): boolean =>
  !loggedAt || diffDays(readAt, loggedAt) <= 1;

/** Monday is 0, Sunday is 6. */
export const weekdayMon0 = (day: string): number => (new Date(utc(day)).getUTCDay() + 6) % 7;

export const mondayOf = (day: string): string => addDays(day, -weekdayMon0(day));

export const weekStartDate = (at = new Date()): string => mondayOf(localDate(at));

export const yesterday = (at = new Date()): string => addDays(localDate(at), -1);

/**
 * The first day on which nobody can have read yet. That is the day after tomorrow, since further
 * east it may be tomorrow already. A reading from that day or later comes from a phone with a wrong
 * clock, and doesn't count until its day has come.
 */
export const firstDayAhead = (today = localDate()): string => addDays(today, 2);

/** Local midnight of the day. */
export function parseDay(day?: string | null): Date {
  const [y, m, d] = numbersOf(day ?? '');
  return new Date(y, m - 1, d);
}

/** The year, month and day at the beginning of a text; null unless there is such a date. */
export function parseYmd(text?: string | null): [number, number, number] | null {
  const match = /^(\d{4})-(\d{1,2})-(\d{1,2})(?!\d)/.exec((text ?? '').trim());
  if (!match) return null;
  const [y, m, d] = match.slice(1).map(Number) as [number, number, number];
  const date = new Date(0);
  date.setUTCFullYear(y, m - 1, d);
  return m >= 1 && m <= 12 && date.getUTCMonth() === m - 1 && date.getUTCDate() === d
    ? [y, m, d]
    : null;
}

/**
 * Whole months since the birthday. For a child born on the 31st, a month with fewer days is only
 * complete on the first of the next one.
 */
export function ageMonthsAt(birthday?: string | null, at = new Date()): number | null {
  const born = parseYmd(birthday);
  if (!born) return null;
  const [y, m, d] = born;
  const months = (at.getFullYear() - y) * 12 + at.getMonth() + 1 - m - (at.getDate() < d ? 1 : 0);
  return months < 0 ? null : months;
}

/** The year to show beside a date, unless it is this year's. */
export function otherYear(day: string, today = localDate()): number | null {
  const year = day.slice(0, 4);
  return /^\d{4}$/.test(year) && year !== today.slice(0, 4) ? Number(year) : null;
}
