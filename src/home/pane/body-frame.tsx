/*
 * Replays an entrance animation when a content key changes: the hook drives opacity and offset,
 * and `Rising` applies them to a layer that fills its parent. The hook also owns the hiding chip
 * bar, so both are reset together.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { CHIP_BAR_HEIGHT } from './chip-bar';
import { useHidingBar } from './use-hiding-bar';

const RISE = 14;
const FADE = { duration: 280, easing: Easing.out(Easing.quad) };
const MOVE = { duration: 280, easing: Easing.out(Easing.cubic) };

/**
 * The frame of a sub-tab. Whenever `content` changes, the new list rises into its place, and its
 * chip bar is in sight again.
 */
export function useBodyFrame(content: string) {
  const bar = useHidingBar(CHIP_BAR_HEIGHT);
  const opacity = useSharedValue(1);
  const offset = useSharedValue(0);
  const shown = useRef(content);
  // A layout effect runs before the new list is painted. The ref skips the first mount and runs
  // caused by another dependency. The start values must be set before the timings, which animate
  // from the current value.
  useLayoutEffect(() => {
    if (shown.current === content) return;
    shown.current = content;
    bar.reset();
    opacity.set(0);
    offset.set(RISE);
    opacity.set(withTiming(1, FADE));
    offset.set(withTiming(0, MOVE));
  }, [content, bar, opacity, offset]);
  const rising = useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ translateY: offset.value }],
  }));
  return { bar, rising };
}

export type BodyFrame = ReturnType<typeof useBodyFrame>;

export const Rising = ({ frame, children }: { frame: BodyFrame; children: ReactNode }) => (
  <Animated.View style={[StyleSheet.absoluteFill, frame.rising]}>{children}</Animated.View>
);
