/*
 * Measures two views in window coordinates and subtracts one position from the other, so that the
 * frame's place is relative to the stage.
 */
import { type RefObject } from 'react';
import { type View } from 'react-native';

import { type CoverFrameRect } from '@/jobs/scan-pictures';

interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

const placeOf = (view: View | null): Promise<Place | null> =>
  new Promise((resolve) => {
    // Without this a view that is not mounted would have nothing to measure.
    if (!view) return resolve(null);
    view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height }));
  });

/** Where the cover frame lies on the camera's picture. */
export async function measureFrame(
  stage: RefObject<View | null>,
  frame: RefObject<View | null>,
): Promise<CoverFrameRect | null> {
  const [on, of] = await Promise.all([placeOf(stage.current), placeOf(frame.current)]);
  // Written as a negated `> 0` so that NaN is refused too, not just zero.
  if (!on || !of || !(Math.min(on.width, on.height, of.width, of.height) > 0)) return null;
  const { width, height } = of;
  return { left: of.x - on.x, top: of.y - on.y, width, height, viewW: on.width, viewH: on.height };
}
