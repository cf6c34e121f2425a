/*
 * Checks the widths, scroll targets and shifts that strip-sizes works out, and the order that
 * moved returns.
 */
import { moved } from '@/lib/moved';

import { makesRoom, scrollToCard, stripSizes } from './strip-sizes';

// The margins leave 350 of 390. For a manager a pitch is 144, and 2 × 144 + 62 = 350.
test('two children and the tile to add one fill the row; for others the two do', () => {
  const manager = stripSizes(390, 2, true);
  expect(2 * manager.pitch + manager.add).toBe(350);
  expect(2 * stripSizes(390, 2, false).card + 10).toBe(350);
  const alone = stripSizes(390, 1, true);
  expect(alone.solo + 10 + alone.add).toBe(350);
});

// Card 3 ends at 546, and 546 − 370 = 176. Card 1 ends at 278, so it stays.
test.each([
  [0, 100, 0],
  [1, 0, null],
  [3, 0, 176],
])('the card at %i, scrolled by %i, scrolls to %s', (at, scrolled, to) =>
  expect(scrollToCard(at, 134, { window: 390, margin: 20, scrolled })).toBe(to),
);

test('the others make room, and the order follows', () => {
  expect([0, 1, 2, 3].map((at) => makesRoom(at, 0, 2))).toEqual([0, -1, -1, 0]);
  expect([0, 1, 2, 3].map((at) => makesRoom(at, 3, 1))).toEqual([0, 1, 1, 0]);
  expect([moved(['a', 'b', 'c'], 0, 2), moved(['a', 'b', 'c'], 2, 0)]).toEqual([
    ['b', 'c', 'a'],
    ['c', 'a', 'b'],
  ]);
});
