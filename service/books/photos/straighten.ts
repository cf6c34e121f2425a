interface Pixels {
  width: number;
  height: number;
  /** Four bytes for each pixel: red, green, blue and opacity. */
  data: Uint8Array;
}

interface Point {
  x: number;
  y: number;
}

/**
 * The focal length of a phone's camera, as a share of the picture's longer side. The app sends only
 * the part of a photo that shows the cover, usually two thirds of it.
 */
const FOCAL = 1.1;

/**
 * The size that the area between four corners gets when it is straightened, in pixels of the photo.
 */
export function uprightSize(corners: readonly Point[], { width, height }: Omit<Pixels, 'data'>) {
  const centred = corners.map(({ x, y }) => ({ x: (x - 0.5) * width, y: (y - 0.5) * height }));
  const apart = (from: number, to: number) =>
    Math.hypot(centred[from]!.x - centred[to]!.x, centred[from]!.y - centred[to]!.y);
  const seen = {
    width: Math.max(apart(0, 1), apart(3, 2)),
    height: Math.max(apart(0, 3), apart(1, 2)),
  };
  // A side that leads away from the camera looks shorter than it is. The picture is stretched along
  // that side, up to twice its length.
  const focal = FOCAL * Math.max(width, height);
  const { across, down } = projection(centred);
  const length = ({ x, y, depth }: Side) => Math.hypot(x / focal, y / focal, depth);
  const stretch = (length(down) / length(across)) * (seen.width / seen.height);
  return {
    width: Math.max(1, Math.round(seen.width * Math.min(2, Math.max(1, 1 / stretch)))),
    height: Math.max(1, Math.round(seen.height * Math.min(2, Math.max(1, stretch)))),
  };
}

interface Side extends Point {
  depth: number;
}

/**
 * The perspective in which a photo shows an upright picture that has these corners: how x, y and
 * the depth grow along its upper side (`across`) and along its left side (`down`). x and y still
 * have to be divided by the depth.
 */
function projection(corners: readonly Point[]): { across: Side; down: Side } {
  const [p0, p1, p2, p3] = corners as [Point, Point, Point, Point];
  const d1 = { x: p1.x - p2.x, y: p1.y - p2.y };
  const d2 = { x: p3.x - p2.x, y: p3.y - p2.y };
  const sum = { x: p0.x - p1.x + p2.x - p3.x, y: p0.y - p1.y + p2.y - p3.y };
  const area = d1.x * d2.y - d2.x * d1.y;
  const g = (sum.x * d2.y - d2.x * sum.y) / area;
  const h = (d1.x * sum.y - sum.x * d1.y) / area;
  return {
    across: { x: p1.x - p0.x + g * p1.x, y: p1.y - p0.y + g * p1.y, depth: g },
    down: { x: p3.x - p0.x + h * p3.x, y: p3.y - p0.y + h * p3.y, depth: h },
  };
}

/** Where a point of the upright picture lies in the photo, both from 0 to 1. */
function pointIn(corners: readonly Point[]) {
  const { across, down } = projection(corners);
  const start = corners[0]!;
  return (u: number, v: number): Point => {
    const depth = across.depth * u + down.depth * v + 1;
    return {
      x: (across.x * u + down.x * v + start.x) / depth,
      y: (across.y * u + down.y * v + start.y) / depth,
    };
  };
}

/** Draws what lies between four corners of a photo as an upright picture of the given size. */
export function straighten(
  photo: Pixels,
  corners: readonly Point[],
  { width, height }: Omit<Pixels, 'data'>,
) {
  const upright = new Uint8ClampedArray(width * height * 4);
  const at = pointIn(corners);
  const { data, width: across, height: down } = photo;
  let to = 0;
  for (let row = 0; row < height; row++) {
    for (let column = 0; column < width; column++) {
      const { x, y } = at((column + 0.5) / width, (row + 0.5) / height);
      const left = Math.min(across - 1, Math.max(0, x * across - 0.5));
      const top = Math.min(down - 1, Math.max(0, y * down - 0.5));
      const [x0, y0] = [Math.floor(left), Math.floor(top)];
      const [fx, fy] = [left - x0, top - y0];
      const stepX = x0 + 1 < across ? 4 : 0;
      const stepY = y0 + 1 < down ? across * 4 : 0;
      const from = (y0 * across + x0) * 4;
      for (let channel = 0; channel < 4; channel++, to++) {
        const here = from + channel;
        const upper = data[here]! * (1 - fx) + data[here + stepX]! * fx;
        const lower = data[here + stepY]! * (1 - fx) + data[here + stepY + stepX]! * fx;
        upright[to] = upper * (1 - fy) + lower * fy;
      }
    }
  }
  return upright;
}
