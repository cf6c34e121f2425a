import { clamp } from '@/lib/clamp';

/** In image units, 0 to 1 across and down, unless a function asks for points on the screen. */
export interface Point {
  x: number;
  y: number;
}

/** Top left, top right, bottom right, bottom left. Edge i runs from corner i to the next. */
export type CornerQuad = [Point, Point, Point, Point];

export interface Size {
  width: number;
  height: number;
}

/** What is cut out of a photo, in its pixels. */
export interface CoverCrop extends Size {
  originX: number;
  originY: number;
  /** The corners within that rectangle, when the cover has to be straightened. */
  quad?: CornerQuad;
  /** The corners within the whole photo. */
  sourceQuad: CornerQuad;
}

/** The shortest edge that a quad may have, in points on the screen. */
const SHORTEST_EDGE = 36;
/** The smallest sine of the turn at a corner: below it, the corner is nearly flat or folds back. */
const SHARPEST_TURN = 0.15;
/** A quad whose corners are this near to those of its rectangle needs no straightening. */
const STRAIGHT = 0.008;
const BISECTIONS = 6;

export const defaultQuad = (inset = 0.05): CornerQuad =>
  rectQuad(inset, inset, 1 - inset, 1 - inset);

export const rectQuad = (left: number, top: number, right: number, bottom: number): CornerQuad => [
  { x: left, y: top },
  { x: right, y: top },
  { x: right, y: bottom },
  { x: left, y: bottom },
];

const each = (quad: CornerQuad, change: (corner: Point, at: number) => Point) =>
  quad.map(change) as CornerQuad;

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);

const cross = (a: Point, b: Point) => a.x * b.y - a.y * b.x;
const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });

export const sameQuad = (a: CornerQuad, b: CornerQuad, tolerance: number): boolean =>
  a.every((corner, at) => distance(corner, b[at]!) <= tolerance);

/** Whether the corners still run clockwise around something that can be a cover. */
export function isValidQuad(quad: CornerQuad, { width, height }: Size): boolean {
  if (!(width > 0 && height > 0)) return false;
  if (quad.some(({ x, y }) => x < 0 || x > 1 || y < 0 || y > 1)) return false;
  const shown = quad.map(({ x, y }) => ({ x: x * width, y: y * height }));
  return shown.every((corner, at) => {
    const into = minus(corner, shown[(at + 3) % 4]!);
    const out = minus(shown[(at + 1) % 4]!, corner);
    const lengths = [Math.hypot(into.x, into.y), Math.hypot(out.x, out.y)] as const;
    if (Math.min(...lengths) < SHORTEST_EDGE) return false;
    return cross(into, out) / (lengths[0] * lengths[1]) >= SHARPEST_TURN;
  });
}

export function quadToCropRect(quad: CornerQuad, photo: Size): CoverCrop {
  const xs = quad.map(({ x }) => x * photo.width);
  const ys = quad.map(({ y }) => y * photo.height);
  const originX = clamp(Math.floor(Math.min(...xs)), 0, Math.max(0, photo.width - 1));
  const originY = clamp(Math.floor(Math.min(...ys)), 0, Math.max(0, photo.height - 1));
  const right = clamp(Math.ceil(Math.max(...xs)), originX + 1, Math.max(1, photo.width));
  const bottom = clamp(Math.ceil(Math.max(...ys)), originY + 1, Math.max(1, photo.height));
  const width = Math.max(1, right - originX);
  const height = Math.max(1, bottom - originY);
  const within = each(quad, (_, at) => ({
    x: clamp((xs[at]! - originX) / width, 0, 1),
    y: clamp((ys[at]! - originY) / height, 0, 1),
  }));
  return {
    originX,
    originY,
    width,
    height,
    ...(!sameQuad(within, rectQuad(0, 0, 1, 1), STRAIGHT) && { quad: within }),
    sourceQuad: each(quad, (corner) => ({ ...corner })),
  };
}

export interface Grab {
  kind: 'corner' | 'edge' | 'move';
  /** Of the corner or edge. */
  index: number;
  /** The quad when the finger took hold of it. */
  from: CornerQuad;
}

const CORNER_REACH = 32;
const EDGE_REACH = 22;

const toSegment = (point: Point, a: Point, b: Point) => {
  const along = minus(b, a);
  const squared = along.x ** 2 + along.y ** 2;
  if (squared <= 1e-6) return distance(point, a);
  const to = minus(point, a);
  const part = clamp((to.x * along.x + to.y * along.y) / squared, 0, 1);
  return distance(point, { x: a.x + along.x * part, y: a.y + along.y * part });
};

const nearest = (distances: number[], reach: number) => {
  const index = distances.indexOf(Math.min(...distances));
  return distances[index]! <= reach ? index : null;
};

/**
 * What a finger takes hold of: a corner, an edge or the whole quad. `touch` is in points from the
 * top left of the shown photo.
 */
export function grabAt(touch: Point, quad: CornerQuad, { width, height }: Size): Grab | null {
  if (!(width > 0 && height > 0)) return null;
  const shown = each(quad, ({ x, y }) => ({ x: x * width, y: y * height }));
  const next = (at: number) => shown[(at + 1) % 4]!;
  const corner = nearest(
    shown.map((one) => distance(touch, one)),
    CORNER_REACH,
  );
  if (corner !== null) return { kind: 'corner', index: corner, from: quad };
  const edge = nearest(
    shown.map((one, at) => toSegment(touch, one, next(at))),
    EDGE_REACH,
  );
  if (edge !== null) return { kind: 'edge', index: edge, from: quad };
  const inside = shown.every((one, at) => cross(minus(next(at), one), minus(touch, one)) >= 0);
  return inside ? { kind: 'move', index: 0, from: quad } : null;
}

/** Limits a shift so that all these corners stay within the photo. */
function shiftWithin(corners: Point[], { x, y }: Point): Point {
  const xs = corners.map((corner) => corner.x);
  const ys = corners.map((corner) => corner.y);
  return {
    x: clamp(x, -Math.min(...xs), 1 - Math.max(...xs)),
    y: clamp(y, -Math.min(...ys), 1 - Math.max(...ys)),
  };
}

/** The quad after a shift, whether or not it is still valid. */
function dragged({ kind, index, from }: Grab, by: Point): CornerQuad {
  if (kind === 'corner') {
    return each(from, (corner, at) =>
      at === index ? { x: clamp(corner.x + by.x, 0, 1), y: clamp(corner.y + by.y, 0, 1) } : corner,
    );
  }
  const moves = (at: number) => kind === 'move' || at === index || at === (index + 1) % 4;
  const shift = shiftWithin(
    from.filter((_, at) => moves(at)),
    by,
  );
  return each(from, (corner, at) =>
    moves(at) ? { x: corner.x + shift.x, y: corner.y + shift.y } : corner,
  );
}

/**
 * The quad after a drag; `by` is the way since the touch began, in image units. A drag that would
 * turn the quad inside out stops at the last valid place. If there is none, the quad stays as it is
 * `now`.
 */
export function dragQuad(grab: Grab, by: Point, now: CornerQuad, shown: Size): CornerQuad {
  const whole = dragged(grab, by);
  if (grab.kind === 'move' || isValidQuad(whole, shown)) return whole;
  let furthest = 0;
  let tooFar = 1;
  let best = now;
  for (let step = 0; step < BISECTIONS; step += 1) {
    const part = (furthest + tooFar) / 2;
    const candidate = dragged(grab, { x: by.x * part, y: by.y * part });
    if (isValidQuad(candidate, shown)) {
      best = candidate;
      furthest = part;
    } else {
      tooFar = part;
    }
  }
  return best;
}
