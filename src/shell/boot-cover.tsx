/*
 * Lays the splash image over the whole app during start and takes it away once `booted` is true.
 * The effect then starts a fade of `opacity`, and the end of that animation schedules `leave` back
 * on the React Native thread. Only there is the cover dropped from the tree and the parent told
 * through `onGone`.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { SPLASH } from '@/constants/share-colors';
import { markSplashShown } from '@/lib/ready';
import { useLatest } from '@/lib/use-latest';
import { SplashImage } from '@/ui/brand';
import { useColors } from '@/ui/theme';

const FADE_MS = 260;

/** The colour that the app starts with. */
export const useSplashColor = (): string => {
  const { ground } = useColors();
  return SPLASH.bg ?? ground;
};

/** Looks like the splash, from which it takes over. Fades once the page below is ready. */
export function BootCover({ booted, onGone }: { booted: boolean; onGone: () => void }) {
  const backgroundColor = useSplashColor();
  const opacity = useSharedValue(1);
  const [gone, setGone] = useState(false);
  // Reading the callback through `latest` keeps `onGone` out of the effect's dependencies, so a
  // parent that passes a new function doesn't start the fade again.
  const latest = useLatest(onGone);
  useEffect(() => {
    if (!booted) return;
    const leave = () => {
      setGone(true);
      latest.current();
    };
    // `finished` is false for an interrupted animation, and then `leave` isn't scheduled.
    opacity.set(
      withTiming(0, { duration: FADE_MS }, (finished) => finished && scheduleOnRN(leave)),
    );
  }, [booted, opacity, latest]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  if (gone) return null;
  return (
    <Animated.View
      aria-hidden
      style={[styles.cover, { backgroundColor, pointerEvents: booted ? 'none' : 'auto' }, fade]}
    >
      <SplashImage style={SPLASH_SIZE} onDisplay={markSplashShown} />
    </Animated.View>
  );
}

export const SPLASH_SIZE = { width: SPLASH.size, height: SPLASH.size };

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    zIndex: 1000,
    elevation: 1000,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
