/*
 * Checks where a photo lies in different frames, and that a region turned into a box and back is
 * unchanged.
 */
import { type PhotoFrame, placePhoto, toBox, toRegion } from './photo-box';

// Each case gives the aspect as width divided by height, the frame, and the expected x, y, width
// and height. With a maxHeight of 120 and an aspect of 0.5, the width becomes 60.
test.each<[string, number, PhotoFrame, number[]]>([
  ['by its width', 0.5, { width: 100 }, [0, 0, 100, 200]],
  ['a tall one gets narrower', 0.5, { width: 100, maxHeight: 120 }, [0, 0, 60, 120]],
  ['a wide one fills a box', 2, { cover: { w: 100, h: 100 } }, [-50, 0, 200, 100]],
  ['a tall one too', 0.5, { cover: { w: 100, h: 100 } }, [0, -50, 100, 200]],
  ['a wide one fits', 2, { cover: { w: 100, h: 100 }, fit: 'contain' }, [0, 25, 100, 50]],
  [
    'a tall one too, and is shifted',
    0.5,
    { cover: { w: 100, h: 100 }, fit: 'contain', offsetY: -30 },
    [25, -30, 50, 100],
  ],
])('the photo lies %s', (_, aspect, frame, expected) => {
  const photo = placePhoto(aspect, frame);
  expect([photo.x, photo.y, photo.w, photo.h]).toEqual(expected);
  // Binary fractions, which floating point holds exactly, as toEqual forgives no rounding.
  const region = { x: 0.25, y: 0.5, w: 0.5, h: 0.125 };
  expect(toRegion(toBox(region, photo), photo)).toEqual(region);
});
