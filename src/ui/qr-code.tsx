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

/** A code that a camera reads; leave some room of the background's colour around it. */
export function QrCode({ text, size, color = LIGHT.ink, background = WHITE, label }: QrCodeProps) {
  const { data, size: cells } = encode(text, { border: 0 });
  return (
    <Svg
      width={size}
      height={size}
      viewBox={`0 0 ${cells} ${cells}`}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={!label}
    >
      <Rect width={cells} height={cells} fill={background} />
      <Path d={outline(data)} fill={color} />
    </Svg>
  );
}
