import { useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, type TextStyle, View } from 'react-native';

import { Text } from './text';

/** Handles the layout of a text by reporting the width that the text needs. */
export const widthTo =
  (onWidth: (width: number) => void) =>
  ({ nativeEvent }: LayoutChangeEvent) => {
    const { width } = nativeEvent.layout;
    // A browser rounds the width to a whole number, which may be too small.
    if (width > 0) onWidth(Math.ceil(width + 0.49));
  };

interface TextProbeProps {
  text: string;
  style: StyleProp<TextStyle>;
  onWidth: (width: number) => void;
}

/**
 * Lays a text out where nobody sees it, reports the width of its widest line, and disappears. Give
 * it a key that changes with the text.
 */
export function TextProbe({ text, style, onWidth }: TextProbeProps) {
  const [done, setDone] = useState(false);
  if (done) return null;
  const tell = (width: number) => {
    onWidth(width);
    setDone(true);
  };
  return (
    <View
      aria-hidden
      style={{
        position: 'absolute',
        left: -1000,
        width: 1000,
        opacity: 0,
        alignItems: 'flex-start',
        pointerEvents: 'none',
      }}
    >
      <Text style={style} onLayout={widthTo(tell)}>
        {text}
      </Text>
    </View>
  );
}
