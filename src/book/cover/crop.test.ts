/*
 * Checks the geometry behind both ways of cropping, without drawing anything. One half drags quads
 * on a photo shown at 300 by 400 points and turns them into crop rectangles; the other moves and
 * zooms a photo under a fixed frame.
 */
import { FRAME_START, frameCrop, heldView, holdOf, keepCovered } from './crop-frame';
import {
  type CornerQuad,
  defaultQuad,
  dragQuad,
  grabAt,
  isValidQuad,
  quadToCropRect,
  rectQuad,
} from './crop-quad';

const shown = { width: 300, height: 400 };
const start = defaultQuad();

/**
 * Takes touch and shift in screen points, and gives null when the touch grabs nothing. The default
 * quad's top left corner lies at (15, 20).
 */
const drag = (touch: [number, number], by: [number, number], quad: CornerQuad = start) => {
  const grab = grabAt({ x: touch[0], y: touch[1] }, quad, shown);
  return grab && dragQuad(grab, { x: by[0] / 300, y: by[1] / 400 }, quad, shown);
};

test('a finger moves a corner, an edge or the whole, and nothing from farther away', () => {
  const [corner] = drag([20, 25], [30, 40])!;
  expect(corner).toEqual({ x: expect.closeTo(0.15), y: expect.closeTo(0.15) });
  // The shift left is cut to 0.05, the room beside the left corner, so both ends of the edge move
  // equally: 0.95 becomes 0.9.
  const edge = drag([150, 22], [-100, 40])!;
  expect(edge[0]).toEqual({ x: 0, y: expect.closeTo(0.15) });
  expect(edge[1]).toEqual({ x: expect.closeTo(0.9), y: expect.closeTo(0.15) });
  expect(edge[2]).toEqual(start[2]);
  expect(drag([150, 200], [900, 900])).toEqual(
    rectQuad(
      ...([0.1, 0.1, 1, 1].map((at) => expect.closeTo(at)) as [number, number, number, number]),
    ),
  );
  expect(drag([150, 150], [0, 0], rectQuad(0.6, 0.6, 0.95, 0.95))).toBeNull();
});

test('a corner stops before the cover turns inside out, and at the border of the photo', () => {
  // The full way would put the corner at (1, 1). Halfway is still invalid, a quarter is valid at x
  // of about 0.38, and bisection goes on from there.
  const crossed = drag([15, 20], [400, 500])!;
  expect(isValidQuad(crossed, shown)).toBe(true);
  expect(crossed[0].x).toBeGreaterThan(0.35);
  expect(drag([15, 20], [-80, -80])![0]).toEqual({ x: 0, y: 0 });
});

test('only a skewed cover has to be straightened', () => {
  const photo = { width: 1000, height: 800 };
  const whole = quadToCropRect(rectQuad(0, 0, 1, 1), photo);
  expect(whole).toEqual({
    originX: 0,
    originY: 0,
    ...photo,
    sourceQuad: rectQuad(0, 0, 1, 1),
  });
  // The other three corners still span the whole photo, so the crop rectangle stays whole and only
  // the quad records the skew.
  const skewed: CornerQuad = [{ x: 0.1, y: 0.05 }, ...(rectQuad(0, 0, 1, 1).slice(1) as never)];
  expect(quadToCropRect(skewed, photo).quad?.[0]).toEqual({ x: 0.1, y: 0.05 });
});

test('the photo always fills the frame, and stays under two fingers', () => {
  const photo = { width: 1000, height: 1000 };
  const frame = { width: 288, height: 400 };
  // The height decides the scale: 400 / 1000 = 0.4. The frame then sees 288 / 0.4 = 720 pixels
  // across, with 140 left over on either side.
  expect(frameCrop(FRAME_START, photo, frame)).toMatchObject({
    originX: 140,
    originY: 0,
    width: 720,
    height: 1000,
  });
  const from = holdOf(
    [
      { x: 0, y: 0 },
      { x: 100, y: 0 },
    ],
    FRAME_START,
  )!;
  const to = holdOf(
    [
      { x: -50, y: 0 },
      { x: 150, y: 0 },
    ],
    FRAME_START,
  )!;
  // The fingers' distance doubles around their middle at x = 50, so the photo's centre moves to 50
  // - 50 * 2 = -50.
  expect(heldView(from, to)).toEqual({ zoom: 2, x: -50, y: 0 });
  // At zoom 4 the photo measures 1600 points, which leaves (1600 - 288) / 2 = 656 across and (1600
  // - 400) / 2 = 600 down.
  expect(keepCovered({ zoom: 9, x: 9999, y: -9999 }, photo, frame)).toEqual({
    zoom: 4,
    x: 656,
    y: -600,
  });
});
