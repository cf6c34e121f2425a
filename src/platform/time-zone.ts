/**
 * `lookAtTimeZone` asks about these dates in turn. Each must be new to the JavaScript engine, so
 * there are more of them than it remembers, they lie too far apart for it to learn two at once, and
 * all are years after any date that the app needs.
 */
const DAYS = 60;
const APART_MS = 40 * 86_400_000;
const FIRST = Date.UTC(2032, 0, 1);

let turn = 0;

/**
 * The JavaScript engine remembers the time zone for the dates that it was asked about, and doesn't
 * notice when the phone travels to another one. Asked about a date that is new to it, it looks at
 * the phone's time zone again, and forgets the old answers if that has changed.
 */
export function lookAtTimeZone(): void {
  turn = (turn + 1) % DAYS;
  new Date(FIRST + turn * APART_MS).getTimezoneOffset();
}
