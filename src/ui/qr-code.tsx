import Svg, { Path, Rect } from 'react-native-svg';
import { encode } from 'uqr';

import { LIGHT, WHITE } from './theme';

/** The dark squares, joined along each row: no light shows between them at any size. */
function outline(rows: boolean[][]): string {
  let path = '';
  rows.forEach((row, y) => {
    for (let x = 0; x < row.length; x += 1) {
      if (!row[x]) continue;
      const start = x;
      while (row[x + 1]) x += 1;
      const width = x + 1 - start;
      path += `M${start} ${y}h${width}v1h${-width}z`;
    }
  });
  return path;
}

interface QrCodeProps {
  text: string;
  size: number;
  color?: string;
  background?: string;
  /** The code's name for screen readers, which skip a code without one. */
  label?: string;
}

/** A camera finds a code by its light edge, which has to be as wide as so many squares. */
const EDGE = 4;

/**
 * A code that a camera reads. It draws its light edge itself, over the room that is left around it:
 * some browsers darken the background of a page, but no drawings.
 */
export function QrCode({ text, size, color = LIGHT.ink, background = WHITE, label }: QrCodeProps) {
  const { data, size: cells } = encode(text, { border: 0, boostEcc: true });
  const whole = cells + 2 * EDGE;
  const edge = (size / cells) * EDGE;
  return (
    <Svg
      width={size + 2 * edge}
      height={size + 2 * edge}
      viewBox={`${-EDGE} ${-EDGE} ${whole} ${whole}`}
      style={{ margin: -edge }}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={!label}
    >
      <Rect x={-EDGE} y={-EDGE} width={whole} height={whole} fill={background} />
      <Path d={outline(data)} fill={color} />
    </Svg>
  );
}
