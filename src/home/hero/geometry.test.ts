/*
 * Runs `heroGeometry` on sample pages: first against exact places, then against the rule that
 * neither the ring nor the pills reach into the capsule's space.
 */
import { DEFAULT_DECOR } from '../decor/builtin';
import { type Decor } from '../decor/decor';
import { heroGeometry } from './geometry';

const page = (pageH: number, winW: number, top: number, bottom: number) => ({
  pageH,
  winW,
  insets: { top, bottom },
});

// Only the fields that a row names are compared. On the tall phone the ring is 0.68 of 390,
// rounded to 265, so it starts at (390 - 265) / 2 = 62.5.
test.each([
  [
    'a tall phone: the ring at its largest, in the middle of what is free',
    page(844, 390, 47, 34),
    { ringD: 265, headerTop: 167, pillsTop: 564, shift: 635, ringOrigin: { x: 62.5, y: 283 } },
  ],
  [
    'too short for the books to peek out',
    page(560, 320, 20, 0),
    { ringD: 140, headerTop: 76, pillsTop: 348, shift: 540 },
  ],
  [
    'a laptop with enlarged texts: a large ring, with the header and the pills beside it',
    page(590, 1280, 0, 0),
    { isWide: true, ringD: 272 },
  ],
  [
    'as low, but too narrow for the greeting beside such a ring',
    page(590, 600, 0, 0),
    { isWide: false, ringD: 196 },
  ],
])('%s', (_, size, expected) => expect(heroGeometry(size, DEFAULT_DECOR)).toMatchObject(expected));

const CAPSULE_ABOVE_NAV = 22 + 54;

test.each([
  [page(640, 360, 24, 0), DEFAULT_DECOR],
  [page(667, 375, 20, 0), DEFAULT_DECOR],
  [page(560, 320, 0, 0), DEFAULT_DECOR],
  [page(390, 844, 0, 0), DEFAULT_DECOR],
  [page(844, 390, 47, 34), { ...DEFAULT_DECOR, pillsDock: 'capsule' } as Decor],
])('nothing of the hero lies under the capsule: %j', (size, decor) => {
  const { navTop, pillsBottom, ringCy, ringD } = heroGeometry(size, decor).decorFrame;
  // Beside the ring the pills' block is only 100 high, so a larger ring ends below it; hence the
  // lower of both ends counts.
  const lowest = Math.max(pillsBottom, ringCy + ringD / 2);
  expect(lowest).toBeLessThanOrEqual(navTop - CAPSULE_ABOVE_NAV - 8);
});
