/** The ring's diameter that its content is designed for. */
const DESIGN = 266;

const toHalf = (size: number) => Math.floor(size * 2) / 2;

/** The corner frame within the ring, and the texts that stand in it. */
export function ringSizes(ringD: number, hintLines: number) {
  const k = ringD / DESIGN;
  const frame = { width: Math.round(120 * k), height: Math.round(80 * k) };
  const inset = Math.round((ringD - frame.width) / 2 + 5 * k);
  const title = Math.max(16, Math.round(20 * k));
  const hint = Math.max(11, Math.round(12.5 * k));
  const gap = 9 * k;
  // A fifth of the frame's height stays free.
  const fit = Math.min(1, (frame.height * 0.8) / (title * 1.4 + hintLines * hint * 1.3 + gap));
  return {
    frame,
    inset,
    limit: ringD - 2 * inset,
    title: toHalf(title * fit),
    hint: toHalf(hint * fit),
    gap: Math.round(gap * fit),
  };
}
