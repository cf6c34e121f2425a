/*
 * Checks the sums behind the tab bar's layout, without drawing it.
 */
import { itemPadding, wholeWidth } from './bar-width';

// First row: (390 - 40 - 12 - 120) / 8 = 27.25, cut to 27. Third row: -32 / 8 = -4, raised to 12.
test.each([
  ['wide window', 390, [28, 30, 22, 40], 27],
  ['narrow window', 300, [28, 30, 22, 40], 16],
  ['long labels', 300, [70, 70, 70, 70], 12],
  ['not measured yet', 390, [28, 30], 30],
])('room beside a tab label: %s', (_, window, labels, padding) => {
  expect(itemPadding(window, labels, 4)).toBe(padding);
});

test('a label that is measured again keeps its width', () => {
  expect([24, 24.000002, 24.33].map(wholeWidth)).toEqual([24, 24, 25]);
});
