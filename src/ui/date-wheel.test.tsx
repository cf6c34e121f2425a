/*
 * Turns the wheels by calling `onIndex` of the three columns directly, and reads the date that
 * `onChange` last got, with its hour. The steps build on each other: each turn starts from the day
 * that the one before has left.
 */
import { act, render, screen } from '@testing-library/react-native';

import { DateWheel } from './date-wheel';
import { nearestEnabled, WheelColumn } from './wheel-column';

test('the chosen day stays real and between the bounds, whatever the wheels pass by', () => {
  let chosen = '';
  render(
    <DateWheel
      initial={new Date(2024, 1, 29)}
      min={new Date(2020, 4, 10)}
      max={new Date(2025, 4, 15)}
      lang="en"
      onChange={(date) => (chosen = `${date.toDateString().slice(4)} ${date.getHours()}`)}
    />,
  );
  const turn = (column: number, index: number) => {
    void act(() => screen.UNSAFE_getAllByType(WheelColumn)[column].props.onIndex(index));
    return chosen;
  };
  const [year, month, day] = [0, 1, 2];
  expect(chosen).toBe('Feb 29 2024 12');
  expect(turn(year, 3)).toBe('Feb 28 2023 12');
  expect(turn(month, 2)).toBe('Mar 28 2023 12');
  expect(turn(day, 30)).toBe('Mar 31 2023 12');
  expect(turn(month, 3)).toBe('Apr 30 2023 12');
  // Index 0 is 2020, where April 30 lies before the lower bound, so the day becomes May 10.
  expect(turn(year, 0)).toBe('May 10 2020 12');
  expect(turn(year, 5)).toBe('May 10 2025 12');
  expect(turn(month, 8)).toBe('May 15 2025 12');
});

test('a wheel never rests on a row that cannot be chosen', () => {
  const only =
    (...open: number[]) =>
    (index: number) =>
      open.includes(index);
  expect(nearestEnabled(4, 9, only(4))).toBe(4);
  // Rows 2 and 6 are equally far from 4, and the lower one wins.
  expect(nearestEnabled(4, 9, only(2, 6))).toBe(2);
  expect(nearestEnabled(0, 9, only(8))).toBe(8);
  expect(nearestEnabled(3, 9, only())).toBe(3);
});
