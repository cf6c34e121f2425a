import { type ReactNode, useEffect, useState } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { type SegIconName } from '@/capsule';
import { LIGHT } from '@/constants/palette';

import { TouchThrough } from '../touch-through';
import { SegIcon } from './glyphs';
import { FADE_IN_MS, liftEasing, SEG_GAP, SEG_SLOP, SEG_W, SPLIT_SPRING_UI } from './motion';
import { useCapsuleStyles } from './styles';

export interface Split {
  /** At 0 the segment is one with the pill, at 1 it is open beside it. */
  value: SharedValue<number>;
  mounted: boolean;
  open: boolean;
}

export function useSplit(open: boolean, startsOpen = false): Split {
  const value = useSharedValue(startsOpen ? 1 : 0);
  const [mounted, setMounted] = useState(startsOpen);
  if (open && !mounted) setMounted(true);
  useEffect(() => {
    value.set(
      withSpring(open ? 1 : 0, SPLIT_SPRING_UI, (finished) => {
        if (finished && !open) scheduleOnRN(setMounted, false);
      }),
    );
  }, [open, value]);
  return { value, mounted, open };
}

interface SegmentProps {
  split: Split;
  label: string;
  icon: SegIconName | 'inbox';
  /** The icon that the last capsule had in this place. It fades into the new one. */
  from?: SegIconName | null;
  onPress: (tap: GestureResponderEvent) => void;
  /** Lies over another segment instead of taking its own room. */
  over?: boolean;
  style?: StyleProp<ViewStyle>;
  badge?: ReactNode;
}

/** Splits off the pill's right side, for a second, smaller thing to do. */
export function Segment({
  split,
  label,
  icon,
  from = null,
  onPress,
  over,
  style,
  badge,
}: SegmentProps) {
  const s = useCapsuleStyles();
  const { value, mounted, open } = split;
  // Both cases set the same styles: an animated view keeps the old value of one that is left out.
  const splitStyle = useAnimatedStyle(() =>
    over
      ? { width: SEG_W, marginLeft: 0, opacity: value.get() }
      : {
          width: value.get() * SEG_W,
          marginLeft: value.get() * SEG_GAP,
          opacity: interpolate(value.get(), [0, 0.6, 1], [0, 0, 1], 'clamp'),
        },
  );
  if (!mounted) return null;
  return (
    <TouchThrough off={!open} style={[over && s.segOver, splitStyle]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        hitSlop={SEG_SLOP}
        onPress={(tap) => open && onPress(tap)}
        style={[s.segBox, style]}
      >
        <SegmentIcon icon={icon} from={from} />
      </Pressable>
      {badge}
    </TouchThrough>
  );
}

function SegmentIcon({ icon, from }: Pick<SegmentProps, 'icon' | 'from'>) {
  const s = useCapsuleStyles();
  const crossFades = !!from && from !== icon;
  const shown = useSharedValue(crossFades ? 0 : 1);
  useEffect(() => shown.set(withTiming(1, { duration: FADE_IN_MS, easing: liftEasing })), [shown]);
  const newStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  const oldStyle = useAnimatedStyle(() => ({ opacity: 1 - shown.get() }));
  return (
    <>
      {crossFades && (
        <Animated.View style={[s.segIconOld, oldStyle]}>
          <SegIcon seg={from} color={LIGHT.ink} />
        </Animated.View>
      )}
      <Animated.View style={newStyle}>
        <SegIcon seg={icon} color={LIGHT.ink} />
      </Animated.View>
    </>
  );
}
