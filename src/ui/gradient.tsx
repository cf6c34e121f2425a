import { useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

interface GradientProps {
  color: string;
  /** Opacities at equal steps, or at the given places from 0 to 1. */
  stops: readonly (number | { at: number; opacity: number })[];
  to?: 'bottom' | 'right';
}

/** Fills its parent with one colour, which is more opaque in some places than in others. */
export function Gradient({ color, stops, to = 'bottom' }: GradientProps) {
  const id = useId();
  const end = to === 'bottom' ? { x2: 0, y2: 1 } : { x2: 1, y2: 0 };
  return (
    <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
      <Defs>
        <LinearGradient id={id} x1={0} y1={0} {...end}>
          {stops.map((stop, index) => {
            const { at, opacity } =
              typeof stop === 'number' ? { at: index / (stops.length - 1), opacity: stop } : stop;
            return <Stop key={at} offset={at} stopColor={color} stopOpacity={opacity} />;
          })}
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}
