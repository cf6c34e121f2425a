/*
 * Checks straightening against known geometry. The first test samples a picture whose colours tell
 * where each pixel came from; the others project a flat cover through a pinhole camera and compare
 * only the proportions that are worked out from its corners.
 */
import { straighten, uprightSize } from './straighten';

/** A photo whose red grows across and whose green grows down. */
const [width, height] = [200, 100];
const data = new Uint8Array(width * height * 4);
for (let y = 0; y < height; y++) {
  for (let x = 0; x < width; x++) {
    // The pixel at column 120, row 30 holds 120 and 30. Both sides must stay within 256, or the
    // values would wrap in their bytes.
    data.set([x, y, 0, 255], (y * width + x) * 4);
  }
}
const photo = { width, height, data };

test('what lies between four corners stands upright', () => {
  const corners = [
    { x: 0.2, y: 0.3 },
    { x: 0.7, y: 0.1 },
    { x: 0.8, y: 0.9 },
    { x: 0.1, y: 0.8 },
  ];
  const size = uprightSize(corners, photo);
  const upright = straighten(photo, corners, size);
  const pixel = (x: number, y: number) => {
    const at = (y * size.width + x) * 4;
    // Turns colours back into a place in the photo: a red of 40 is 40 / 200 = 0.2 across.
    return { x: upright[at]! / width, y: upright[at + 1]! / height };
  };
  const [right, bottom] = [size.width - 1, size.height - 1];
  const found = [pixel(0, 0), pixel(right, 0), pixel(right, bottom), pixel(0, bottom)];
  found.forEach(({ x, y }, at) => {
    expect(Math.abs(x - corners[at]!.x)).toBeLessThan(0.02);
    expect(Math.abs(y - corners[at]!.y)).toBeLessThan(0.02);
  });
});

test.each([
  ['from above', 0, 0],
  ['from its foot', 0.5, 0],
  ['from a corner', 0.4, 0.35],
])('a cover photographed %s keeps its proportions', (_, tilt, turn) => {
  // Projects a point of a cover 720 wide and 1000 high, whose middle is 1100 away, with a focal
  // length of 1200. Seen from above, the cover is 1091 high, and 1.1 times that is the 1200 which
  // `uprightSize` assumes.
  const seen = (x: number, y: number) => {
    const depth = 1100 + y * Math.sin(tilt) + x * Math.sin(turn) * Math.cos(tilt);
    const across = x * Math.cos(turn);
    const down = y * Math.cos(tilt) - x * Math.sin(turn) * Math.sin(tilt);
    const scale = 1200 / depth;
    return { x: across * scale, y: down * scale };
  };
  const corners = [seen(-360, -500), seen(360, -500), seen(360, 500), seen(-360, 500)];
  // The app cuts the photo before it sends it.
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  const [left, top] = [Math.min(...xs), Math.min(...ys)];
  const picture = { width: Math.max(...xs) - left, height: Math.max(...ys) - top };
  const within = corners.map(({ x, y }) => ({
    x: (x - left) / picture.width,
    y: (y - top) / picture.height,
  }));
  const size = uprightSize(within, picture);
  // 720 / 1000 is 0.72. The tilted views need the tolerance, as their focal length is only
  // estimated from the cut picture.
  expect(Math.abs(size.width / size.height - 0.72)).toBeLessThan(0.03);
});
