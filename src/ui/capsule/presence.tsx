import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { TouchThrough } from '../touch-through';
import { ACCESSORY_SHRINK_SPRING, liftEasing, SPLIT_SPRING } from './motion';
import { useCapsuleStyles } from './styles';

interface PresenceProps {
  visible: boolean;
  /** The pill is open from the start, because it takes over from another one. */
  instant: boolean;
  maxWidth: number;
  children: ReactNode;
}

/** Opens a pill from nothing, and folds it away again. */
export function Presence({ visible, instant, maxWidth, children }: PresenceProps) {
  const s = useCapsuleStyles();
  const [mounted, setMounted] = useState(visible);
  if (visible && !mounted) setMounted(true);
  const room = useSharedValue(instant ? maxWidth : 0);
  const opacity = useSharedValue(instant ? 1 : 0);
  const drawn = useRef(0);

  useEffect(() => {
    if (visible) {
      room.set(withSpring(maxWidth, SPLIT_SPRING));
      opacity.set(withTiming(1, { duration: 220, easing: liftEasing }));
      return;
    }
    // Closes from the width that is seen. `room` may be much wider: from there, the pill would at
    // first not seem to move.
    room.set(Math.min(room.get(), drawn.current + 2));
    room.set(
      withSpring(0, ACCESSORY_SHRINK_SPRING, (finished) => {
        if (finished) scheduleOnRN(setMounted, false);
      }),
    );
    opacity.set(withTiming(0, { duration: 160, easing: liftEasing }));
  }, [visible, maxWidth, room, opacity]);

  const style = useAnimatedStyle(() => ({ maxWidth: room.get(), opacity: opacity.get() }));
  if (!mounted) return null;
  return (
    <TouchThrough
      off={!visible}
      style={[s.splitMain, style]}
      onLayout={({ nativeEvent }) => void (drawn.current = nativeEvent.layout.width)}
    >
      {children}
    </TouchThrough>
  );
}
