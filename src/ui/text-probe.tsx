import { type StyleProp, type TextStyle, View } from 'react-native';

import { Text } from './text';

interface TextProbeProps {
  text: string;
  style: StyleProp<TextStyle>;
  onWidth: (width: number) => void;
}

/** Lays a text out where nobody sees it, and tells how wide its widest line is. */
export function TextProbe({ text, style, onWidth }: TextProbeProps) {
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
      <Text
        style={style}
        // The browser tells whole points, which may be less than the text needs.
        onLayout={({ nativeEvent }) => onWidth(Math.ceil(nativeEvent.layout.width + 0.5))}
      >
        {text}
      </Text>
    </View>
  );
}
