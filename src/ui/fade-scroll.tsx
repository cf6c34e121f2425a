import { type RefObject, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';

import { ScrollFade } from './scroll-fade';

/** If no more than this is hidden below, the view counts as scrolled to its end. */
const TOLERANCE = 4;

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** The height of a box for `count` rows, such as 4.5: half a row shows that others follow. */
export const peekHeight = (size: number, count: number) => Math.round(size * count);

export function scrolledToEnd({ nativeEvent }: ScrollEvent): boolean {
  const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
  return contentOffset.y + layoutMeasurement.height >= contentSize.height - TOLERANCE;
}

export interface FadeScrollProps extends ScrollViewProps {
  ref?: RefObject<ScrollView | null>;
  fadeColor?: string;
  fadeHeight?: number;
  containerStyle?: StyleProp<ViewStyle>;
}

/** A vertical scroll view whose lower edge fades while there is more below. */
export function FadeScroll({
  fadeColor,
  fadeHeight = 36,
  containerStyle,
  onScroll,
  onLayout,
  onContentSizeChange,
  ...scroll
}: FadeScrollProps) {
  const [hasMore, setHasMore] = useState(false);
  const seen = useRef({ offset: 0, height: 0, content: 0 });
  const look = (change: Partial<typeof seen.current>) => {
    const { offset, height, content } = Object.assign(seen.current, change);
    setHasMore(height > 0 && offset + height < content - TOLERANCE);
  };
  return (
    <View style={[{ flexShrink: 1 }, containerStyle]}>
      <ScrollView
        scrollEventThrottle={16}
        {...scroll}
        onScroll={(event) => {
          look({ offset: event.nativeEvent.contentOffset.y });
          onScroll?.(event);
        }}
        onLayout={(event) => {
          look({ height: event.nativeEvent.layout.height });
          onLayout?.(event);
        }}
        onContentSizeChange={(width, height) => {
          look({ content: height });
          onContentSizeChange?.(width, height);
        }}
      />
      <ScrollFade height={fadeHeight} color={fadeColor} visible={hasMore} />
    </View>
  );
}
