/*
 * Draws the time left as a filled wedge over a round track, in a 24 by 24 box scaled to `size`.
 */
import Svg, { Circle, Path } from 'react-native-svg';

interface CountdownPieProps {
  /** The part of the time that is left, from 0 to 1. */
  fraction: number;
  size: number;
  track: string;
  fill: string;
}

/**
 * At 1 the arc would end where it starts and SVG would draw nothing, so from here on the whole
 * circle is filled.
 */
const FULL = 0.999;

/** The wedge from the top, clockwise. */
export function wedge(fraction: number): string {
  // For 0.25 the angle is a quarter turn and the arc ends at 22, 12. Above 0.5 the large-arc flag
  // is needed, or the arc would take the short way.
  const angle = fraction * 2 * Math.PI;
  const x = (12 + 10 * Math.sin(angle)).toFixed(3);
  const y = (12 - 10 * Math.cos(angle)).toFixed(3);
  return `M12 12L12 2A10 10 0 ${fraction > 0.5 ? 1 : 0} 1 ${x} ${y}Z`;
}

export function CountdownPie({ fraction, size, track, fill }: CountdownPieProps) {
  const left = Math.min(1, Math.max(0, fraction));
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Circle cx={12} cy={12} r={10} fill={left >= FULL ? fill : track} />
      {left > 0 && left < FULL && <Path d={wedge(left)} fill={fill} />}
    </Svg>
  );
}
