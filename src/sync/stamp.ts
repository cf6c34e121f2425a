import { localDateTime } from '@/lib/day';

const STAMP = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;

/**
 * A time in the form that the database keeps. A time zone is cut off, not converted. Anything that
 * isn't a time becomes the present moment.
 */
export function stamp(value: unknown): string {
  const text = String(value ?? '')
    .replace('T', ' ')
    .slice(0, 19);
  return STAMP.test(text) ? text : localDateTime();
}
