/*
 * Checks where a dragged row lands and how far the others shift, with rows of unequal height.
 */
import { moved } from '@/lib/moved';

import { landingAt, shiftOf } from './row-places';

/** A low row, one with a long note, and two low ones. */
const HEIGHTS = [60, 200, 60, 60];

// The rows' middles lie at 30, 160, 290 and 350. Dragging row 3 by -150 puts its middle at 200,
// and 160 is the nearest to that, so it lands at 1.
test.each([
  ['stays for a small move', 0, 40, 0],
  ['passes a tall row only past its middle', 0, 110, 1],
  ['goes to the end beyond it', 0, 2000, 3],
  ['comes up again', 3, -150, 1],
  ['goes to the top above it', 3, -2000, 0],
])('a dragged row %s', (_, from, by, at) => {
  expect(landingAt(HEIGHTS, from, by)).toBe(at);
});

test('rows between make room, and the order becomes what was seen', () => {
  expect([0, 1, 2, 3].map((at) => shiftOf(at, 0, 2, 60))).toEqual([0, -60, -60, 0]);
  expect([0, 1, 2, 3].map((at) => shiftOf(at, 3, 1, 60))).toEqual([0, 60, 60, 0]);
  expect(moved(['a', 'b', 'c', 'd'], 0, 2)).toEqual(['b', 'c', 'a', 'd']);
  expect(moved(['a', 'b', 'c', 'd'], 3, 1)).toEqual(['a', 'd', 'b', 'c']);
});
