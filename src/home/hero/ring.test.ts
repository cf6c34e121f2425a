/*
 * Checks the ring's pure calculations: the count of lit blades, their outlines, and the sizes of
 * the texts inside.
 */
import { bladeFill, bladePaths } from './blades';
import { fitText, inTwoLines } from './fit-text';
import { ringSizes } from './ring-sizes';

// Above ten blades the count is scaled: 13 of 14 gives 130 / 14, rounded down to 9, while 1 of 14
// would give 0 and is raised to 1.
test.each([
  [0, 0, 1, 0],
  [7, 5, 7, 5],
  [5, 7, 5, 5],
  [14, 1, 10, 1],
  [14, 13, 10, 9],
  [14, 14, 10, 10],
  [20, 0, 10, 0],
  [20, 3, 10, 1],
])('a target of %i with %i read has %i blades, %i of them lit', (target, read, blades, lit) =>
  expect(bladeFill(target, read)).toEqual({ blades, lit }),
);

test('blades leave a narrow gap between them, however many there are', () => {
  expect(bladePaths(5)[0]).toBe(
    'M110.41 10.42A110 110 0 0 1 219.20 72.47L201.08 107.74A82 82 0 0 0 137.05 39.79Z',
  );
  // A single blade sweeps 357.4 degrees, so its arc needs the large-arc flag.
  expect(bladePaths(1)[0]).toContain('0 1 1');
});

test('the texts stay within the corner frame', () => {
  expect(ringSizes(266, 2)).toMatchObject({ limit: 110, title: 18, hint: 11.5, gap: 8 });
  expect(ringSizes(200, 2)).toMatchObject({ limit: 82, title: 13, hint: 9, gap: 6 });
});

test.each([
  ['fits as it is', 'Scan', 60, null, { breaks: false, size: 18 }],
  ['a little smaller', 'Scan to read', 120, 70, { breaks: false, size: 16 }],
  [
    'in two lines rather than tiny',
    'Stock the whole shelf',
    200,
    130,
    { breaks: true, size: 14.5 },
  ],
  [
    'without a space it only shrinks',
    'Bücherregalbestand',
    300,
    null,
    { breaks: false, size: 18 * 0.7 },
  ],
])('a title %s', (_, text, whole, broken, expected) => {
  expect(inTwoLines(text) !== null).toBe(broken !== null);
  // Whole, the shelf title would need 18 * 108 / 200 = 9.72, below the least size of 12.6; broken,
  // 18 * 108 / 130 = 14.95 is rounded down to 14.5.
  expect(fitText(whole, broken, { size: 18, limit: 110, minScale: 0.7 })).toEqual(expected);
});
