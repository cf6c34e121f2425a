/*
 * Checks when the list scrolls, and at what height.
 */
import { listHeight } from './candidate-list';

// Third case: (944 - 80) / 9 = 96 a card; 3 * 106 + 48 = 366.
test.each([
  ['a single card never scrolls', 1, 120, 100, null],
  ['cards that fit keep their own height', 3, 308, 400, null],
  ['whole cards and a half of the next', 9, 944, 400, 366],
  ['at least one and a half', 2, 202, 40, 154],
  ['estimated before they are drawn', 9, 0, 400, 366],
])('%s', (_, count, content, room, height) => {
  expect(listHeight(count, content, room)).toBe(height);
});
