import { useState } from 'react';
import { type StyleProp, type TextStyle } from 'react-native';

import { sizeToFit } from './capsule/fit-one-line';
import { Text } from './text';

/** Bold letters are wider than the estimate. */
const SPARE = 1.1;
export const boldSizeToFit = (text: string, room: number, size: number, least: number): number =>
  sizeToFit(text, room / SPARE, size, least);

interface FitTextProps {
  children: string;
  size: number;
  /** How small it may become, as a part of its size. */
  least: number;
  selectable?: boolean;
  /** Gives it its width: the text never does. */
  style?: StyleProp<TextStyle>;
}

/** One line that shrinks to fit; browsers and phones do so in ways of their own, or not at all. */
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
