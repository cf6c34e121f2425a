import { useEffect, useState } from 'react';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { type CapsuleRect, getCapsuleRect } from '@/capsule';
import { CapsuleGap, NavBarHeight, Radius, useColors } from '@/ui/theme';

interface Flight {
  from: CapsuleRect;
  to: CapsuleRect;
}

const FLIGHT = { duration: 420, easing: Easing.inOut(Easing.cubic) };

/**
 * Lets a shape fly into the capsule while the sheet with the plan's settings closes. The capsule
 * then shows that a plan is being made.
 */
export function useFlight() {
  const [flight, setFlight] = useState<Flight | null>(null);
  return {
    flight,
    land: () => setFlight(null),
    /** Waits a moment: the capsule comes back only once the sheet has begun to close. */
    takeOff: () =>
      void setTimeout(() => {
        const to = getCapsuleRect();
        if (to) setFlight({ from: { ...to, y: to.y + NavBarHeight + CapsuleGap }, to });
      }, 0),
  };
}

interface FlightGhostProps {
  flight: Flight;
  /** The distance from the top of the window to the top of the page that shows the ghost. */
  insetTop: number;
  onLanded: () => void;
}

export function FlightGhost({ flight: { from, to }, insetTop, onLanded }: FlightGhostProps) {
  const { accent } = useColors();
  const way = useSharedValue(0);
  useEffect(() => {
    way.set(withTiming(1, FLIGHT, (finished) => finished && scheduleOnRN(onLanded)));
  }, [way, onLanded]);

  const dx = to.x + to.w / 2 - from.x - from.w / 2;
  const dy = to.y + to.h / 2 - from.y - from.h / 2;
  const scaleX = to.w / Math.max(1, from.w);
  const scaleY = to.h / Math.max(1, from.h);
  const style = useAnimatedStyle(() => {
    const at = way.get();
    return {
      opacity: interpolate(at, [0, 0.7, 1], [1, 0.85, 0]),
      transform: [
        { translateX: dx * at },
        { translateY: dy * at },
        { scaleX: 1 + (scaleX - 1) * at },
        { scaleY: 1 + (scaleY - 1) * at },
      ],
    };
  });
  return (
    <Animated.View
      aria-hidden
      style={[
        {
          position: 'absolute',
          left: from.x,
          top: from.y - insetTop,
          width: from.w,
          height: from.h,
          borderRadius: Radius.pill,
          backgroundColor: accent,
          pointerEvents: 'none',
        },
        style,
      ]}
    />
  );
}
