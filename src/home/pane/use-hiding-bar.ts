import { useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';

const SLIDE = { duration: 200, easing: Easing.out(Easing.cubic) };
/** Moves shorter than this are no change of direction. */
const LEAST = 8;

/**
 * A bar that hides while its list scrolls down and shows while it scrolls up. It always shows
 * within the first `top` points of the list.
 */
export function useHidingBar(top: number) {
  const hidden = useSharedValue(0);
  const [moves] = useState(() => {
    let lastY = 0;
    let isHidden = false;
    const slide = (hide: boolean) => {
      if (hide === isHidden) return;
      isHidden = hide;
      hidden.set(withTiming(hide ? 1 : 0, SLIDE));
    };
    return {
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const { y } = nativeEvent.contentOffset;
        const moved = y - lastY;
        if (y > top && Math.abs(moved) < LEAST) return;
        lastY = y;
        slide(y > top && moved > 0);
      },
      /** Shows the bar at once. Call it when another list comes under the bar. */
      reset() {
        lastY = 0;
        isHidden = false;
        hidden.set(0);
      },
    };
  });
  return { hidden, ...moves };
}

export type HidingBar = ReturnType<typeof useHidingBar>;
