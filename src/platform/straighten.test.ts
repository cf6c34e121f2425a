/*
 * Checks `straighten` on a photo whose colours tell where each pixel came from, so the corners of
 * the result can be compared with those asked for.
 */
import { straighten, uprightSize } from './straighten';

/** A photo whose red grows across and whose green grows down. */
const [width, height] = [200, 100];
const data = new Uint8Array(width * height * 4);
for (let y = 0; y < height; y++) {
  for (let x = 0; x < width; x++) {
    // Position fits a byte unchanged: x ends at 199, y at 99.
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
  // The longer of two opposite sides counts, in pixels: √(140² + 10²) ≈ 140 at the bottom, √(20² +
  // 80²) ≈ 82 on the right.
  expect(size).toEqual({ width: 140, height: 82 });
  const upright = straighten(photo, corners, size);
  const pixel = (x: number, y: number) => {
    const at = (y * size.width + x) * 4;
    return { x: upright[at]! / width, y: upright[at + 1]! / height };
  };
  const [right, bottom] = [size.width - 1, size.height - 1];
  const found = [pixel(0, 0), pixel(right, 0), pixel(right, bottom), pixel(0, bottom)];
  found.forEach(({ x, y }, at) => {
    // This allows 4 pixels across, but only 2 down.
    expect(Math.abs(x - corners[at]!.x)).toBeLessThan(0.02);
    expect(Math.abs(y - corners[at]!.y)).toBeLessThan(0.02);
  });
});
