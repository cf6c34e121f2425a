import { useState } from 'react';
import { type StyleProp, type TextStyle } from 'react-native';

import { sizeToFit } from './capsule/fit-one-line';
import { Text } from './text';

/** Bold letters are wider than `sizeToFit` assumes. */
const SPARE = 1.1;
export const boldSizeToFit = (text: string, room: number, size: number, least: number): number =>
  sizeToFit(text, room / SPARE, size, least);

interface FitTextProps {
  children: string;
  size: number;
  /** The smallest font size, as a fraction of `size`. */
  least: number;
  selectable?: boolean;
  /** The width must come from here or from the views around, not from the text itself. */
  style?: StyleProp<TextStyle>;
}

/** One line, written smaller until it fits: the platforms do so differently, or not at all. */
export function FitText({ children, size, least, selectable, style }: FitTextProps) {
  const [room, setRoom] = useState(Infinity);
  return (
    <Text
      numberOfLines={1}
      selectable={selectable}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
      style={[style, { fontSize: boldSizeToFit(children, room, size, least) }]}
    >
      {children}
    </Text>
  );
}
