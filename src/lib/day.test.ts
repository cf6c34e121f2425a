/*
 * Pins the arithmetic on day texts: steps across months and years, weeks, streaks, ages and the
 * reading of dates. The last test repeats part of it in a child process under six time zones.
 */
import { execFileSync } from 'node:child_process';

import {
  addDays,
  ageMonthsAt,
  countsForStreak,
  diffDays,
  localDateTime,
  mondayOf,
  otherYear,
  parseYmd,
  weekdayMon0,
  weekStartDate,
  yesterday,
} from './day';

test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2023-12-31', 1, '2024-01-01'],
  ['2024-03-01 23:59:59', -1, '2024-02-29'],
])('%s and %i days', (day, days, then) => {
  expect(addDays(day, days)).toBe(then);
  // `diffDays` must undo `addDays`, also from a timestamp: its time is cut off, so 23:59:59
  // doesn't round the step to another day.
  expect(diffDays(day, then)).toBe(days);
});

test('what is no day makes comparisons false and throws nothing', () => {
  expect(diffDays('soon', '2024-01-01')).toBeNaN();
  expect(addDays('', 1)).not.toMatch(/^\d{4}-\d\d-\d\d$/);
  expect(countsForStreak('soon', '2024-01-01')).toBe(false);
});

test('weeks begin on Monday', () => {
  expect(weekdayMon0('2024-06-09')).toBe(6);
  expect(mondayOf('2024-06-09')).toBe('2024-06-03');
  expect(mondayOf('2024-06-03')).toBe('2024-06-03');
  expect(weekStartDate(new Date(2024, 5, 9, 23, 30))).toBe('2024-06-03');
  expect(weekStartDate(new Date(2024, 5, 3))).toBe('2024-06-03');
});

// Only the calendar days count: 2024-05-02 is one day later and passes at any hour, while midnight
// of 2024-05-03 makes it two.
test.each([
  ['the same night', '2024-05-01 23:50:00', true],
  ['the next morning', '2024-05-02 08:00:00', true],
  ['two days later', '2024-05-03 00:00:00', false],
  ['at an unknown time', null, true],
])('a reading written down %s counts for the streak: %s', (_, loggedAt, counts) => {
  expect(countsForStreak('2024-05-01 21:00:00', loggedAt)).toBe(counts);
});

test.each([
  [' 2024-2-5T08:00', [2024, 2, 5]],
  ['2023-02-29', null],
  ['2024-13-01', null],
  ['2024-02-051', null],
  ['05/02/2024', null],
  [undefined, null],
])('the date in %s', (text, ymd) => {
  expect(parseYmd(text)).toEqual(ymd);
});

// On 30 March the months differ by 2, less 1 because 30 is before 31, which gives 1; the day
// before the birth gives -1 and so null.
test.each([
  ['2020-01-31', '2020-02-29', 0],
  ['2020-01-31', '2020-03-30', 1],
  ['2020-01-31', '2020-03-31', 2],
  ['2020-01-31', '2020-01-31', 0],
  ['2020-01-31', '2020-01-30', null],
  ['2020-02-30', '2021-01-01', null],
])('born on %s, on %s', (birthday, day, months) => {
  // Without a zone the text is read as local time, which is what `ageMonthsAt` counts in.
  expect(ageMonthsAt(birthday, new Date(`${day}T12:00:00`))).toBe(months);
});

test('a year is shown where it is not this one', () => {
  expect(otherYear('2023-12-31 10:00:00', '2024-01-01')).toBe(2023);
  expect(otherYear('2024-12-31', '2024-01-01')).toBeNull();
  expect(otherYear('once', '2024-01-01')).toBeNull();
});

test('days are those of the phone in every time zone, on nights of clock changes too', () => {
  // Each round sets `TZ` before it makes any date. The path is relative, so the tests have to
  // start in the project's root folder.
  const script = `
    const { addDays, ageMonthsAt, localDate, parseDay, yesterday } = require('./src/lib/day.ts');
    const zones = ['UTC', 'Asia/Shanghai', 'America/Los_Angeles', 'Pacific/Kiritimati', 'Europe/Berlin', 'America/Sao_Paulo'];
    console.log(JSON.stringify(zones.map((zone) => {
      process.env.TZ = zone;
      return [
        localDate(new Date(2024, 2, 9, 23, 59, 59)),
        localDate(new Date(2024, 2, 10)),
        localDate(parseDay('2024-03-31')),
        parseDay('2024-03-31').getHours(),
        addDays('2024-03-31', 1),
        yesterday(new Date(2024, 2, 1, 0, 30)),
        ageMonthsAt('2020-03-10', new Date(2024, 2, 10, 0, 5)),
      ];
    })));`;
  const told = execFileSync('node', ['--import', 'tsx', '-e', script], { encoding: 'utf8' });
  // One list fits all six zones, in the order of the script's calls; 48 is four years of twelve
  // months.
  const expected = ['2024-03-09', '2024-03-10', '2024-03-31', 0, '2024-04-01', '2024-02-29', 48];
  expect(JSON.parse(told)).toEqual(Array(6).fill(expected));
  expect(localDateTime(new Date(2024, 0, 2, 3, 4, 5))).toBe('2024-01-02 03:04:05');
  expect(yesterday(new Date(2024, 0, 1))).toBe('2023-12-31');
});
