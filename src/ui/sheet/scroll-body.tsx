/*
 * Scrolls a sheet's content and tells `useRevealField` its height and offset. The `reveal` of the
 * same hook goes down by context, so that something deep in the content can have itself scrolled
 * to. The owner moves or locks the body through `handle`, and hears through `onScrollY` where it
 * is and whether the user drives it.
 */
import { type ReactNode, type RefObject, useImperativeHandle, useState } from 'react';
import { View } from 'react-native';

import { hidesByScrolling } from '@/platform/keyboard';

import { FadeScroll } from '../fade-scroll';
import { useKeyboardHeight } from '../use-keyboard-height';
import { FIELD_ROOM, useRevealField } from '../use-reveal-field';
import { useUserScroll } from '../use-user-scroll';
import { RevealInSheet } from './reveal';
import { type SheetScrollHandle } from './types';

/** Kept free below the last card, or its shadow would end with a hard edge. */
const SHADOW = 16;

interface ScrollBodyProps {
  color: string;
  /**
   * Taken from the margins and given back as padding: the scrolling area gets this much wider on
   * both sides, while the content keeps its place.
   */
  inset: number;
  fill: boolean;
  onScrollY?: (y: number, userDriven: boolean) => void;
  handle?: RefObject<SheetScrollHandle | null>;
  children: ReactNode;
}

export function ScrollBody({ color, inset, fill, onScrollY, handle, children }: ScrollBodyProps) {
  const { scroll, content, seen, follows, reveal, see } = useRevealField();
  const [scrollEnabled, setScrollEnabled] = useState(true);
  const user = useUserScroll();
  const isTyping = useKeyboardHeight() > 0;

  useImperativeHandle(handle, () => ({
    scrollBy(dy) {
      if (dy === 0) return;
      // Counts from the offset last seen and stops at the top: -50 at an offset of 30 scrolls to
      // 0, not to -20.
      scroll.current?.scrollTo({ y: Math.max(0, seen.current.y + dy), animated: false });
    },
    setScrollEnabled,
  }));

  return (
    <FadeScroll
      ref={scroll}
      fadeColor={color}
      fadeHeight={isTyping ? FIELD_ROOM : 44}
      containerStyle={[
        { marginHorizontal: -inset, marginBottom: -SHADOW },
        fill && { height: 10_000 },
      ]}
      contentContainerStyle={{ paddingHorizontal: inset, paddingBottom: SHADOW }}
      scrollEnabled={scrollEnabled}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      {...hidesByScrolling}
      {...follows}
      onLayout={({ nativeEvent }) => see({ height: nativeEvent.layout.height })}
      onScroll={({ nativeEvent }) => {
        // Must come first, because `onScrollY` is given the offset from `seen`.
        see({ y: nativeEvent.contentOffset.y });
        user.scrolled();
        onScrollY?.(seen.current.y, user.isDriven());
      }}
      {...user.handlers}
    >
      <View ref={content}>
        <RevealInSheet value={reveal}>{children}</RevealInSheet>
      </View>
    </FadeScroll>
  );
}
