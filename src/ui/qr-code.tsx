import Svg, { Path, Rect } from 'react-native-svg';
import { encode } from 'uqr';

interface QrCodeProps {
  text: string;
  size: number;
  color: string;
  background: string;
}

/** A code that a camera reads; leave some room of the background's colour around it. */
export function QrCode({ text, size, color, background }: QrCodeProps) {
  const { data, size: cells } = encode(text, { border: 0 });
  const dark = data.flatMap((row, y) => row.map((on, x) => (on ? `M${x} ${y}h1v1h-1z` : '')));
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${cells} ${cells}`} accessibilityLabel={text}>
      <Rect width={cells} height={cells} fill={background} />
      <Path d={dark.join('')} fill={color} />
    </Svg>
  );
}
