/*
 * Checks that boxes are clipped when stored and refused when read back malformed.
 */
import { encodeRegion, parseRegion } from './spot-region';

// The width is cut to what x leaves: 1 - 0.9 is slightly under 0.1 in floating point, and rounding
// to thousandths makes it 0.1.
test.each([
  [{ x: 1 / 3, y: 0.5, w: 0.3, h: 0.2 }, '{"x":0.333,"y":0.5,"w":0.3,"h":0.2}'],
  [{ x: 0.9, y: -0.2, w: 0.3, h: 2 }, '{"x":0.9,"y":0,"w":0.1,"h":1}'],
  [{ x: 1.2, y: 0, w: 0.3, h: 0.2 }, '{"x":1,"y":0,"w":0,"h":0.2}'],
])('a box stays on its photo: %j', (region, stored) => {
  expect(encodeRegion(region)).toBe(stored);
});

// Each number is checked by itself, so x 0.9 with w 0.5 is accepted.
test.each([
  ['{"x":"0.5","y":0.1,"w":0.01,"h":0.5}', { x: 0.5, y: 0.1, w: 0.01, h: 0.5 }],
  ['{"x":0.9,"y":0,"w":0.5,"h":1}', { x: 0.9, y: 0, w: 0.5, h: 1 }],
  ['{"x":0.1,"y":0.1,"w":0.005,"h":0.5}', null],
  ['{"x":0.1,"y":0.1,"w":1.01,"h":0.5}', null],
  ['{"x":0.1,"y":0.1,"w":0.5}', null],
  ['{"x":', null],
  ['7', null],
  [null, null],
])('a stored box %s', (text, region) => {
  expect(parseRegion(text)).toEqual(region);
});
