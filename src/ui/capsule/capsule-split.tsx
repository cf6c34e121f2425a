import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { getCapsuleSeg, type SegIconName, setCapsuleSeg } from '@/capsule';
import { LIGHT } from '@/constants/palette';

import { type CapsuleTone, SplitSkin } from './capsule-button';
import { SegIcon } from './glyphs';
import {
  FADE_IN_MS,
  liftEasing,
  PILL_RADIUS,
  SEG_GAP,
  SEG_W,
  SPLIT_RADIUS,
  SPLIT_SPRING_UI,
} from './motion';
import { useCapsuleStyles } from './styles';

export interface Dismiss {
  label: string;
  icon?: SegIconName;
  onPress: () => void;
}

interface CapsuleSplitProps {
  /** The pill's own. */
  tone?: CapsuleTone;
  dismiss: Dismiss | null;
  /** Whether the segment may open now. */
  ready?: boolean;
  /** Drawn over the pill, such as a `SegBadge`. */
  mainBadge?: ReactNode;
  children: ReactNode;
}

/** A pill with a second, smaller thing to do at its side. */
export function CapsuleSplit({
  tone = 'dark',
  dismiss,
  ready = true,
  mainBadge,
  children,
}: CapsuleSplitProps) {
  const s = useCapsuleStyles();
  const [start] = useState(() => (dismiss ? getCapsuleSeg() : null));
  const [held, setHeld] = useState(start !== null);
  if (held && ready) setHeld(false);
  const open = !!dismiss && (ready || held);

  // A segment that closes keeps its look.
  const [last, setLast] = useState(dismiss);
  if (dismiss && dismiss !== last) setLast(dismiss);
  const icon = last?.icon ?? 'close';

  useEffect(() => setCapsuleSeg(open ? icon : null), [open, icon]);

  const split = useSharedValue(start ? 1 : 0);
  const [mounted, setMounted] = useState(start !== null);
  if (open && !mounted) setMounted(true);
  useEffect(() => {
    split.set(
      withSpring(open ? 1 : 0, SPLIT_SPRING_UI, (finished) => {
        if (finished && !open) scheduleOnRN(setMounted, false);
      }),
    );
  }, [open, split]);

  const skinStyle = useAnimatedStyle(() => {
    const radius = interpolate(split.get(), [0, 1], [PILL_RADIUS, SPLIT_RADIUS]);
    return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
  });
  const segStyle = useSegmentStyle(split);

  return (
    <View style={[s.splitRow, { pointerEvents: 'box-none' }]}>
      <View style={[s.splitMain, { pointerEvents: 'box-none' }]}>
        <SplitSkin value={skinStyle}>{children}</SplitSkin>
        {mainBadge}
      </View>
      {mounted && (
        <Animated.View
          style={[
            s.segBox,
            tone === 'accent' ? s.pillLight : s.pillAccent,
            segStyle,
            { pointerEvents: open ? 'auto' : 'none' },
          ]}
        >
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={last?.label}
            hitSlop={6}
            onPress={() => dismiss?.onPress()}
            style={s.seg}
          >
            <SegmentIcon icon={icon} from={start} />
          </Pressable>
        </Animated.View>
      )}
    </View>
  );
}

/** Width, gap and opacity of a segment that splits off. */
export const useSegmentStyle = (split: SharedValue<number>) =>
  useAnimatedStyle(() => ({
    width: split.get() * SEG_W,
    marginLeft: split.get() * SEG_GAP,
    opacity: interpolate(split.get(), [0, 0.6, 1], [0, 0, 1], 'clamp'),
  }));

/** The icon fades in over the one that the last capsule had there. */
export function SegmentIcon({ icon, from }: { icon: SegIconName; from: SegIconName | null }) {
  const s = useCapsuleStyles();
  const crossFades = from !== null && from !== icon;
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
