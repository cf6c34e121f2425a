/** More blades than this can't be told apart. */
const MOST = 10;

/** How many blades the ring has, and how many are lit. */
export function bladeFill(segments: number, filled: number): { blades: number; lit: number } {
  const blades = Math.max(1, Math.round(segments));
  const done = Math.max(0, Math.round(filled));
  if (blades <= MOST) return { blades, lit: Math.min(done, blades) };
  if (done >= blades || done === 0) return { blades: MOST, lit: done && MOST };
  // Any reading lights at least one blade, and at least one stays dark until the goal is reached.
  const part = Math.floor((done * MOST) / blades);
  return { blades: MOST, lit: Math.min(MOST - 1, Math.max(1, part)) };
}

const CENTRE = 120;
const OUTER = 110;
const INNER = 82;

function point(radius: number, degrees: number): string {
  const angle = (degrees * Math.PI) / 180;
  const x = CENTRE + radius * Math.cos(angle);
  const y = CENTRE + radius * Math.sin(angle);
  return `${x.toFixed(2)} ${y.toFixed(2)}`;
}

/** The outlines of a camera's shutter with so many blades, in a square of 240. */
export function bladePaths(blades: number): string[] {
  const step = 360 / blades;
  const tightness = Math.min(1, 7 / blades);
  const skew = 17 * tightness;
  const sweep = step - 2.6 * tightness;
  const large = sweep > 180 ? 1 : 0;
  return Array.from({ length: blades }, (_, at) => {
    const from = -95 + at * step;
    const to = from + sweep;
    return [
      `M${point(OUTER, from)}`,
      `A${OUTER} ${OUTER} 0 ${large} 1 ${point(OUTER, to)}`,
      `L${point(INNER, to + skew)}`,
      `A${INNER} ${INNER} 0 ${large} 0 ${point(INNER, from + skew)}Z`,
    ].join('');
  });
}
