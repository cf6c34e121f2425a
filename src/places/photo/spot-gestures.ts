import { type GestureResponderEvent, type PanResponderCallbacks } from 'react-native';

import { clamp } from '@/lib/clamp';
import { type SpotRegion } from '@/lib/spot-region';
import { feelMediumImpact } from '@/platform/haptics';

import { type Box, type Size, toBox, toRegion } from './photo-box';

/** A finger that is no further than this from where it began has not moved. */
const STILL = 6;
/** The smallest side of a spot. */
const SMALLEST = 18;
/** How far a touch may be from a spot, or from a corner of the selected one, and still hit it. */
const AROUND_SPOT = 4;
const AROUND_CORNER = 26;
const LONG_PRESS_MS = 450;

export interface PhotoSpot {
  id: string;
  region: SpotRegion;
  /** Drawn over the box; none when empty. */
  label: string;
  /** The box's colour as #rrggbb, instead of the accent colour. The label then isn't drawn. */
  color?: string;
}

/** What a finger on the photo may ask for. */
export interface SpotAsks {
  onSelect?: (id: string | null) => void;
  onCreate?: (region: SpotRegion) => void;
  onChange?: (id: string, region: SpotRegion) => void;
  /** `at`: the spot's upper right corner, in pixels of the photo as it is shown. */
  onLongPress?: (id: string, at: { x: number; y: number }) => void;
  /** Called when the user taps an empty place, but no earlier spot gives a new one its size. */
  onTapWithoutSize?: () => void;
}

export interface TouchedPhoto extends SpotAsks {
  /** Whether spots can be drawn and moved, and not only selected. */
  edits: boolean;
  photo: Size;
  spots: PhotoSpot[];
  selectedId: string | null;
  lastSize: Size | null;
}

/** A spot that follows the finger. Without an id, it is a new one that is being drawn. */
export interface MovingBox {
  id: string | null;
  box: Box;
}

type Gesture = { x: number; y: number; moved: boolean } & (
  | { kind: 'tap'; id: string | null }
  | { kind: 'draw' }
  | { kind: 'move'; id: string; from: Box; held: boolean }
  | { kind: 'resize'; id: string; from: Box; corner: number }
);

const isNear = ({ x, y, w, h }: Box, px: number, py: number) =>
  px >= x - AROUND_SPOT &&
  px <= x + w + AROUND_SPOT &&
  py >= y - AROUND_SPOT &&
  py <= y + h + AROUND_SPOT;

/** Upper left, upper right, lower left, lower right: `resized` relies on this order. */
export const cornersOf = ({ x, y, w, h }: Box): [x: number, y: number][] => [
  [x, y],
  [x + w, y],
  [x, y + h],
  [x + w, y + h],
];

function spotAt({ spots, selectedId, photo }: TouchedPhoto, x: number, y: number) {
  const hits = spots.filter(({ region }) => isNear(toBox(region, photo), x, y));
  return hits.find(({ id }) => id === selectedId) ?? hits.at(-1) ?? null;
}

function between(ax: number, ay: number, bx: number, by: number): Box {
  return { x: Math.min(ax, bx), y: Math.min(ay, by), w: Math.abs(bx - ax), h: Math.abs(by - ay) };
}

/** Within the photo, and large enough to be touched again. */
function within(photo: Size, x: number, y: number, size: Size): Box {
  const w = Math.min(Math.max(size.w, SMALLEST), photo.w);
  const h = Math.min(Math.max(size.h, SMALLEST), photo.h);
  return { x: clamp(x, 0, photo.w - w), y: clamp(y, 0, photo.h - h), w, h };
}

function resized(photo: Size, from: Box, corner: number, dx: number, dy: number): Box {
  let [left, top, right, bottom] = [from.x, from.y, from.x + from.w, from.y + from.h];
  if (corner % 2 === 0) left = Math.min(Math.max(0, left + dx), right - SMALLEST);
  else right = Math.max(Math.min(photo.w, right + dx), left + SMALLEST);
  if (corner < 2) top = Math.min(Math.max(0, top + dy), bottom - SMALLEST);
  else bottom = Math.max(Math.min(photo.h, bottom + dy), top + SMALLEST);
  return between(left, top, right, bottom);
}

function begin(on: TouchedPhoto, x: number, y: number): Gesture {
  const start = { x, y, moved: false };
  const hit = spotAt(on, x, y);
  if (!on.edits) return { ...start, kind: 'tap', id: hit?.id ?? null };
  const selected = on.spots.find(({ id }) => id === on.selectedId);
  if (selected) {
    const from = toBox(selected.region, on.photo);
    const corner = cornersOf(from).findIndex(
      ([cx, cy]) => Math.hypot(cx - x, cy - y) < AROUND_CORNER,
    );
    if (corner >= 0) return { ...start, kind: 'resize', id: selected.id, from, corner };
  }
  if (!hit) return { ...start, kind: 'draw' };
  return { ...start, kind: 'move', id: hit.id, from: toBox(hit.region, on.photo), held: false };
}

/** The box being drawn, moved or resized, when the finger is `dx` and `dy` from its start. */
function boxNow(on: TouchedPhoto, gesture: Gesture, dx: number, dy: number): MovingBox | null {
  const { photo } = on;
  const { x, y } = gesture;
  switch (gesture.kind) {
    case 'tap':
      return null;
    case 'draw': {
      const end = [clamp(x + dx, 0, photo.w), clamp(y + dy, 0, photo.h)] as const;
      return { id: null, box: between(x, y, ...end) };
    }
    case 'move': {
      const { from, id } = gesture;
      return { id, box: within(photo, from.x + dx, from.y + dy, from) };
    }
    case 'resize':
      return { id: gesture.id, box: resized(photo, gesture.from, gesture.corner, dx, dy) };
  }
}

function tapEmpty({ photo, selectedId, lastSize, ...asks }: TouchedPhoto, x: number, y: number) {
  if (selectedId) return asks.onSelect?.(null);
  if (!lastSize) {
    asks.onSelect?.(null);
    return asks.onTapWithoutSize?.();
  }
  const size = { w: lastSize.w * photo.w, h: lastSize.h * photo.h };
  const box = within(photo, x - size.w / 2, y - size.h / 2, size);
  asks.onCreate?.(toRegion(box, photo));
}

/** Turns touches on a shelf photo into calls of its handlers; `show` draws a moving spot. */
export function spotGestures(
  on: () => TouchedPhoto,
  show: (moving: MovingBox | null) => void,
): PanResponderCallbacks {
  let gesture: Gesture | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const hold = (pressed: Gesture) => {
    if (pressed !== gesture || pressed.kind !== 'move' || pressed.moved) return;
    pressed.held = true;
    feelMediumImpact();
    const { x, y, w } = pressed.from;
    on().onLongPress?.(pressed.id, { x: x + w, y });
  };
  const take = () => {
    const taken = gesture;
    clearTimeout(timer);
    gesture = null;
    return taken;
  };
  const isHeld = (of: Gesture) => of.kind === 'move' && of.held;

  return {
    onStartShouldSetPanResponder: () => true,
    onMoveShouldSetPanResponder: () => on().edits,
    // Where spots can only be selected, a touch on the photo may still turn into scrolling.
    onPanResponderTerminationRequest: () => !on().edits,
    onPanResponderGrant({ nativeEvent }: GestureResponderEvent) {
      clearTimeout(timer);
      const begun = begin(on(), nativeEvent.locationX, nativeEvent.locationY);
      gesture = begun;
      if (begun.kind === 'move') timer = setTimeout(() => hold(begun), LONG_PRESS_MS);
    },
    onPanResponderMove(_, { dx, dy }) {
      if (!gesture || isHeld(gesture)) return;
      if (!gesture.moved) {
        if (Math.hypot(dx, dy) <= STILL) return;
        gesture.moved = true;
        clearTimeout(timer);
        if (gesture.kind === 'move' && gesture.id !== on().selectedId) on().onSelect?.(gesture.id);
      }
      show(boxNow(on(), gesture, dx, dy));
    },
    onPanResponderRelease(_, { dx, dy }) {
      const done = take();
      show(null);
      if (!done || isHeld(done)) return;
      const now = on();
      if (!done.moved) {
        if (done.kind === 'draw') tapEmpty(now, done.x, done.y);
        else now.onSelect?.(done.id);
        return;
      }
      const end = boxNow(now, done, dx, dy);
      if (!end) return;
      const region = toRegion(end.box, now.photo);
      if (end.id) now.onChange?.(end.id, region);
      else if (Math.min(end.box.w, end.box.h) >= SMALLEST) now.onCreate?.(region);
    },
    onPanResponderTerminate() {
      take();
      show(null);
    },
  };
}
