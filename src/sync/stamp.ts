import { localDateTime } from '@/lib/day';

const STAMP = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;

/** A time as the store keeps it. A zone is cut off, not converted; what is no time becomes now. */
export function stamp(value: unknown): string {
  const text = String(value ?? '')
    .replace('T', ' ')
    .slice(0, 19);
  return STAMP.test(text) ? text : localDateTime();
}
