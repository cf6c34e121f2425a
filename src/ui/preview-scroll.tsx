/*
 * Puts children in a scroll view and lays a fade with a hint over its lower end. Layout, content
 * size and scroll events all feed `look`, which works out two flags from the latest three
 * measurements. One flag mounts the fade, the other drives its opacity.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { Gradient } from './gradient';
import { IconChevronDown } from './icons';
import { Text } from './text';
import { Font } from './theme';
import { useStrings } from './use-strings';

const FADE = { duration: 160 };

interface PreviewScrollProps {
  fadeColor: string;
  hintColor: string;
  /** What the fade says; by default that there is more of the picture. */
  hint?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Shows a part of something long, and says so while more lies below. */
export function PreviewScroll({ fadeColor, hintColor, hint, style, children }: PreviewScrollProps) {
  const { weekShare } = useStrings();
  // Each event brings just one of these numbers, so the others are remembered here. A ref is
  // enough, because only the flags derived from them need a new render.
  const seen = useRef({ offset: 0, height: 0, content: 0 });
  const [overflows, setOverflows] = useState(false);
  const [hasMore, setHasMore] = useState(false);
  const look = (change: Partial<typeof seen.current>) => {
    const { offset, height, content } = Object.assign(seen.current, change);
    // A height of 0 means no layout yet. The 4 points of slack ignore tiny differences in
    // measurement.
    const isLonger = height > 0 && content > height + 4;
    setOverflows(isLonger);
    // With height 300 and content 400, the fade shows until the offset reaches 88, which is 12
    // short of the end.
    setHasMore(isLonger && offset + height < content - 12);
  };

  const shown = useSharedValue(0);
  // The overlay stays mounted while the content overflows, so it can fade out at the end and
  // return on scrolling up.
  useEffect(() => shown.set(withTiming(hasMore ? 1 : 0, FADE)), [hasMore, shown]);
  const fadeStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  return (
    <View style={[{ flexShrink: 1 }, style]}>
      <ScrollView
        bounces={false}
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => look({ height: nativeEvent.layout.height })}
        onContentSizeChange={(_, content) => look({ content })}
        onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.y })}
      >
        {children}
      </ScrollView>
      {overflows && (
        <Animated.View style={[styles.fade, fadeStyle]}>
          <Gradient
            color={fadeColor}
            stops={[
              { at: 0, opacity: 0 },
              { at: 0.6, opacity: 0.88 },
              { at: 1, opacity: 1 },
            ]}
          />
          <View style={styles.hint}>
            <Text style={[styles.text, { color: hintColor }]}>{hint ?? weekShare.scrollHint}</Text>
            <IconChevronDown size={13} strokeWidth={2.2} color={hintColor} />
          </View>
        </Animated.View>
      )}
    </View>
  );
}

/**
 * `pointerEvents: 'none'` lets drags that begin on the fade reach the scroll view beneath it.
 */
const styles = {
  fade: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 84,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'none',
  },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 5, marginBottom: 10 },
  text: { fontFamily: Font.medium, fontSize: 12, lineHeight: 14 },
} as const;
