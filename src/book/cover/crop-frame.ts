import { COVER_ASPECT } from '@/constants/metrics';
import { clamp } from '@/lib/clamp';

import { type CoverCrop, type Point, rectQuad, type Size } from './crop-quad';

/**
 * How the photo lies under the frame: `x` and `y` tell how far its centre is from the frame's, as a
 * share of the frame's width. So the frame still shows the same when a turned tablet resizes it.
 */
export interface FrameView {
  zoom: number;
  x: number;
  y: number;
}

export const FRAME_START: FrameView = { zoom: 1, x: 0, y: 0 };
/** The frame, measured by its own width. */
export const FRAME: Size = { width: 1, height: 1 / COVER_ASPECT };
const CLOSEST = 4;

/** The largest frame of a cover's shape that fits into an area. */
export const frameIn = ({ width, height }: Size): Size =>
  width / height < COVER_ASPECT
    ? { width, height: width / COVER_ASPECT }
    : { width: height * COVER_ASPECT, height };

/** How many points a pixel of the photo takes when the photo just covers the frame. */
export const frameScale = (photo: Size, frame: Size): number =>
  Math.max(frame.width / photo.width, frame.height / photo.height);

/** Limits a view so that the photo always covers the whole frame. */
export function keepCovered(view: FrameView, photo: Size, frame: Size): FrameView {
  const zoom = clamp(view.zoom, 1, CLOSEST);
  const scale = frameScale(photo, frame) * zoom;
  const roomX = Math.max(0, (photo.width * scale - frame.width) / 2);
  const roomY = Math.max(0, (photo.height * scale - frame.height) / 2);
  return { zoom, x: clamp(view.x, -roomX, roomX), y: clamp(view.y, -roomY, roomY) };
}

/** Where fingers were put down, and how the photo lay then. */
export interface Hold {
  touches: number;
  /** The finger, or the middle between two, as seen from the frame's centre. */
  at: Point;
  apart: number;
  view: FrameView;
}

export function holdOf(touches: Point[], view: FrameView): Hold | null {
  const [first, second] = touches;
  if (!first) return null;
  if (!second) return { touches: 1, at: first, apart: 0, view };
  return {
    touches: 2,
    at: { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 },
    apart: Math.hypot(first.x - second.x, first.y - second.y),
    view,
  };
}

/**
 * How the photo lies once the fingers have moved. One finger moves it; two also zoom, and what lay
 * between them stays there.
 */
export function heldView(from: Hold, now: Hold): FrameView {
  const { view } = from;
  if (now.touches < 2 || from.apart === 0) {
    return {
      zoom: view.zoom,
      x: view.x + now.at.x - from.at.x,
      y: view.y + now.at.y - from.at.y,
    };
  }
  const zoom = clamp((view.zoom * now.apart) / from.apart, 1, CLOSEST);
  const grown = zoom / view.zoom;
  return {
    zoom,
    x: now.at.x - (now.at.x - view.x) * grown,
    y: now.at.y - (now.at.y - view.y) * grown,
  };
}

/** What the frame shows, in pixels of the photo. */
export function seenRect(view: FrameView, photo: Size, frame: Size, round = (n: number) => n) {
  const scale = frameScale(photo, frame) * view.zoom;
  const width = Math.min(photo.width, round(frame.width / scale));
  const height = Math.min(photo.height, round(frame.height / scale));
  const left = clamp((photo.width - width) / 2 - view.x / scale, 0, photo.width - width);
  const top = clamp((photo.height - height) / 2 - view.y / scale, 0, photo.height - height);
  const quad = rectQuad(
    left / photo.width,
    top / photo.height,
    (left + width) / photo.width,
    (top + height) / photo.height,
  );
  return { left, top, width, height, quad };
}

export function frameCrop(view: FrameView, photo: Size, frame: Size): CoverCrop {
  const { left, top, width, height, quad } = seenRect(view, photo, frame, Math.floor);
  return {
    originX: Math.round(left),
    originY: Math.round(top),
    width: Math.max(1, width),
    height: Math.max(1, height),
    sourceQuad: quad,
  };
}
