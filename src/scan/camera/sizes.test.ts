/*
 * Checks the page sizes against numbers worked out by hand, including where the least and most
 * values take over.
 */
import {
  AWAY_PAGE,
  barcodeFrame,
  coverFrame,
  hasSecondLine,
  OFFER_PAGE,
  SCAN_PAGE,
  stageHeight,
} from './sizes';

// Second row: min(432, 800 - 372, 560) = 428 for the stage, and 428 - 54 - 200 = 174 for the
// frame.
test.each([
  [SCAN_PAGE, 600, 300, 112, false],
  [SCAN_PAGE, 800, 428, 174, true],
  [SCAN_PAGE, 1200, 560, 176, true],
  [OFFER_PAGE, 800, 344, 112, false],
  [AWAY_PAGE, 800, 384, 130, true],
])('a window %# of %i pixels', (page, height, stage, frame, secondLine) => {
  const window = { width: 360, height };
  expect(stageHeight(window, page)).toBe(stage);
  expect(barcodeFrame(window, stage, 54)).toEqual({ width: 256, height: frame });
  expect(hasSecondLine(stage, 54)).toBe(secondLine);
});

test('a cover frame keeps its shape as long as there is room', () => {
  expect(coverFrame({ width: 360, height: 800 }, 700)).toEqual({ width: 312, height: 452 });
  // The height asked for is 100, but never goes below 150.
  expect(coverFrame({ width: 500, height: 800 }, 100)).toEqual({ width: 420, height: 150 });
});
