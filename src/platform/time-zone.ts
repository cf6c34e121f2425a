/** More than the engine remembers, further apart than what it learns at once, and years ahead of all that is asked. */
const DAYS = 60;
const APART_MS = 40 * 86_400_000;
const FIRST = Date.UTC(2032, 0, 1);

let turn = 0;

/**
 * The engine remembers the time zone for the days that it has been asked about, and nobody tells it of a
 * journey. Asked about a day that is new to it, it looks where the phone is, and forgets the rest if it has moved.
 */
export function lookAtTimeZone(): void {
  turn = (turn + 1) % DAYS;
  new Date(FIRST + turn * APART_MS).getTimezoneOffset();
}
