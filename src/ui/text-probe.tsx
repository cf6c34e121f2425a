import { useState } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';

import { Text } from './text';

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
    if (width === 0) return;
    // A browser rounds the width to a whole number, which may be too small.
    onWidth(Math.ceil(width + 0.49));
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
      <Text style={style} onLayout={({ nativeEvent }) => tell(nativeEvent.layout.width)}>
        {text}
      </Text>
    </View>
  );
}
