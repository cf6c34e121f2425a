/*
 * Checks the arithmetic behind the home screen's drags and the height of its grid.
 */
import { moved } from '@/lib/moved';

import { barLeft, framesOf, itemUnder, placeAmong } from './drop';
import { gridHeight } from './grid-height';

// The card's head and margin take 64 off the available room, and a row with its gap is 192. For
// 420 that leaves 356: one full row and 164 of the next, more than three quarters of a tile, so
// the height goes back to 192 + 108 = 300.
test.each([
  ['all fits', { available: 600, content: 400, tile: 180 }, undefined],
  ['half a row is cut off', { available: 364, content: 900, tile: 180 }, 300],
  ['too little of a row', { available: 274, content: 900, tile: 180 }, 108],
  ['nearly all of it', { available: 420, content: 900, tile: 180 }, 300],
  ['no room for a row', { available: 100, content: 900, tile: 180 }, undefined],
  ['not measured yet', { available: null, content: 900, tile: 180 }, undefined],
])('the grid shows that there is more below: %s', (_, room, height) => {
  expect(gridHeight(room)).toBe(height);
});

const order = ['a', 'b', 'c'];
const sizes = new Map(order.map((id) => [id, { w: 100, h: 80 }]));
/**
 * The items start at x = 0, 110 and 220, so their middles lie at 50, 160 and 270.
 */
const frames = framesOf(order, sizes, 10);

test('an item is dropped on what its middle lies on, or between the others', () => {
  expect(itemUnder(frames, 'a', 110, 40)).toBe('b');
  expect(itemUnder(frames, 'a', 55, 0)).toBe(null);
  expect(itemUnder(frames, 'a', 10, 10)).toBe(null);
  expect(itemUnder(framesOf(order, sizes, 10, 2), 'a', 0, 90)).toBe('c');
  const drop = (id: string, dx: number) => {
    const index = placeAmong(order, frames, id, dx);
    return [moved(order, order.indexOf(id), index).join(''), barLeft(order, frames, id, index)];
  };
  // The middle moves to 161, just past b's at 160.
  expect(drop('a', 111)).toEqual(['bac', 213.5]);
  expect(drop('a', 500)).toEqual(['bca', 323.5]);
  expect(drop('c', -300)).toEqual(['cab', -6.5]);
  expect(drop('b', 20)).toEqual(['abc', 213.5]);
});
