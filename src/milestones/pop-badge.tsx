/*
 * Animates a badge image with a fade and a slight overshoot in size. An effect resets both shared
 * values, asks the system whether motion should be reduced, and then schedules the animation and
 * the vibration; the animated style follows the shared values without a new render.
 */
import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import { feelLightImpact } from '@/platform/haptics';

import { BadgeImage } from './badge-image';

const WAIT_MS = 300;
const POP_MS = 280;
const SETTLE_MS = 120;
const easing = Easing.bezier(0.2, 0.7, 0.3, 1);

interface PopBadgeProps {
  art: string;
  size: number;
  /** Milliseconds to wait, so that several badges pop in one after the other. */
  delay?: number;
  /** A new value lets the badge pop in again. */
  replayKey?: string | number;
  ring?: string | null;
}

/** An earned badge that pops in, while the phone gives a short vibration. */
export function PopBadge({ art, size, delay = 0, replayKey, ring }: PopBadgeProps) {
  const opacity = useSharedValue(0);
  const scale = useSharedValue(0.8);
  useEffect(() => {
    let isNewest = true;
    let felt: ReturnType<typeof setTimeout> | undefined;
    opacity.set(0);
    scale.set(0.8);
    const play = (movesLess: boolean) => {
      // The answer about motion can arrive after the badge is gone or a replay has begun.
      if (!isNewest) return;
      const wait = WAIT_MS + delay;
      // With reduced motion the badge has its full size at once and just fades in, without a
      // vibration.
      if (movesLess) {
        scale.set(1);
        opacity.set(withDelay(wait, withTiming(1, { duration: 300 })));
        return;
      }
      opacity.set(withDelay(wait, withTiming(1, { duration: POP_MS, easing })));
      const pop = withTiming(1.04, { duration: POP_MS, easing });
      const settle = withTiming(1, { duration: SETTLE_MS, easing });
      scale.set(withDelay(wait, withSequence(pop, settle)));
      // Without a delay the badge starts at 300 ms, is largest at 580, when the phone vibrates,
      // and rests at 700.
      felt = setTimeout(feelLightImpact, wait + POP_MS);
    };
    // If the setting can't be read, the full animation plays.
    AccessibilityInfo.isReduceMotionEnabled().then(play, () => play(false));
    return () => {
      isNewest = false;
      clearTimeout(felt);
    };
  }, [delay, replayKey, opacity, scale]);
  const style = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ scale: scale.get() }],
  }));
  return (
    <Animated.View style={style}>
      <BadgeImage art={art} size={size} ring={ring} />
    </Animated.View>
  );
}
