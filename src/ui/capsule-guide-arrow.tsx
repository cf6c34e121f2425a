import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { useGuideArrowBlocked } from '@/capsule';

import arrow from '../../assets/images/empty-states/capsule-guide-arrow.webp';
import { liftEasing, useCapsuleBaseBottom, useCapsuleTabLift } from './capsule';
import { useFrozen } from './capsule/hooks';
import { Image } from './image';
import { CapsuleHeight } from './theme';

const ABOVE_CAPSULE = 5;

/** The distance from the right edge at which the arrow points at the end of the capsule. */
const guideArrowRight = (windowWidth: number) =>
  Math.max(0.12 * windowWidth + 26, windowWidth / 2 - 142);

/** Points at the capsule of a tab that has nothing to show yet. */
export function CapsuleGuideArrow({ visible }: { visible: boolean }) {
  const { width } = useWindowDimensions();
  const bottom = useCapsuleBaseBottom() + useCapsuleTabLift() + CapsuleHeight + ABOVE_CAPSULE;
  const focused = useIsFocused();
  // While another tab is in front, a sheet over that one doesn't hide the arrow of this tab.
  const blocked = useFrozen(useGuideArrowBlocked(), !focused);
  const shown = visible && !blocked;

  const opacity = useSharedValue(shown ? 1 : 0);
  useEffect(() => {
    const fade = { duration: shown ? 220 : 140, easing: liftEasing };
    opacity.set(withTiming(shown ? 1 : 0, fade));
  }, [shown, opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      aria-hidden
      style={[
        { position: 'absolute', bottom, right: guideArrowRight(width), pointerEvents: 'none' },
        style,
      ]}
    >
      <Image source={arrow} contentFit="contain" style={{ width: 54, height: 44 }} />
    </Animated.View>
  );
}
