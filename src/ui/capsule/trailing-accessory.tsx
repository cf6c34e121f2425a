import { type ReactNode, useEffect, useState } from 'react';
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { TouchThrough } from '../touch-through';
import { ACCESSORY_POP_SPRING, ACCESSORY_SHRINK_SPRING, ACCESSORY_SLOT_SPRING } from './motion';

/** The element overshoots its size a little as it pops. */
const POP_ROOM = 4;
/** After this time, the shrinking element can't be seen any more, and its room can close. */
const SHRUNK_AFTER_MS = 180;

/** A badge or button that slides into the end of a row, and out again. */
export function TrailingAccessory({
  visible,
  children,
}: {
  visible: boolean;
  children: ReactNode;
}) {
  const [mounted, setMounted] = useState(visible);
  if (visible && !mounted) setMounted(true);
  const slot = useSharedValue(visible ? 1 : 0);
  const pop = useSharedValue(visible ? 1 : 0);

  useEffect(() => {
    if (visible) {
      slot.set(withSpring(1, ACCESSORY_SLOT_SPRING));
      pop.set(withSpring(1, ACCESSORY_POP_SPRING));
      return;
    }
    pop.set(withSpring(0, ACCESSORY_SHRINK_SPRING));
    const close = withSpring(0, ACCESSORY_SLOT_SPRING, (finished) => {
      if (finished) scheduleOnRN(setMounted, false);
    });
    slot.set(withDelay(SHRUNK_AFTER_MS, close));
  }, [visible, slot, pop]);

  const slotStyle = useAnimatedStyle(() => ({
    maxWidth: slot.get() * 96,
    marginLeft: (slot.get() - 1) * 9 - POP_ROOM,
  }));
  const popStyle = useAnimatedStyle(() => ({
    opacity: pop.get(),
    transform: [{ scale: interpolate(pop.get(), [0, 1], [0.3, 1]) }],
  }));
  if (!mounted) return null;
  return (
    <TouchThrough
      off={!visible}
      style={[{ overflow: 'hidden', padding: POP_ROOM, margin: -POP_ROOM }, slotStyle]}
    >
      <Animated.View style={popStyle}>{children}</Animated.View>
    </TouchThrough>
  );
}
