/*
 * Turns a sheet's `visible` and `covered` flags and the user's drags into two animated styles, one
 * for the scrim and one for the sheet. Two effects start animations when the flags change, while
 * the gestures write their offsets straight into shared values. A gesture doesn't hide the sheet
 * by itself: it asks the owner through `onClose`, and only when `visible` turns false does the
 * sheet slide out and report `onSlidOut`.
 */
import { useEffect, useState } from 'react';
import { PanResponder, useWindowDimensions } from 'react-native';
import {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useLatest } from '@/lib/use-latest';

import { dismissKeyboard } from '../dismiss-keyboard';
import { useSwipeBack } from '../swipes';

/** How far below its place the sheet begins. */
const RISE = 560;

const easeOut = Easing.out(Easing.cubic);
const OPEN = { duration: 260, easing: easeOut };
const CLOSE = { duration: 200, easing: Easing.in(Easing.cubic) };
const RETURN = { duration: 180, easing: easeOut };

/** If the sheet is still open this long after the user has pulled it away, it comes back. */
const REFUSED_AFTER_MS = 120;

/**
 * A slow pull must go beyond 90, a quick flick only beyond 12: 40 at speed 1 closes the sheet, 40
 * at speed 0.5 doesn't.
 */
const isPulledShut = (dy: number, vy: number) => dy > 90 || (vy > 0.8 && dy > 12);

interface SheetMotion {
  visible: boolean;
  covered: boolean;
  onClose: () => void;
  onSwipeBack?: () => void;
  onSlidOut: () => void;
}

/** How the sheet comes, goes and follows the finger. During a drag, React draws nothing. */
export function useSheetMotion(options: SheetMotion) {
  const { visible, covered } = options;
  const latest = useLatest(options);
  const { width } = useWindowDimensions();
  const progress = useSharedValue(0);
  const dragY = useSharedValue(0);
  const dragX = useSharedValue(0);
  /** 1 while it leaves to the right, after a swipe. */
  const exitRight = useSharedValue(0);
  const receded = useSharedValue(0);

  useEffect(() => {
    if (visible) {
      for (const value of [dragY, dragX, exitRight]) value.set(0);
      progress.set(withTiming(1, OPEN));
      return;
    }
    const slidOut = () => latest.current.onSlidOut();
    // If the sheet opens again before it is out, the new animation cancels this one, `finished` is
    // false, and `onSlidOut` isn't called.
    progress.set(withTiming(0, CLOSE, (finished) => finished && scheduleOnRN(slidOut)));
  }, [visible, progress, dragY, dragX, exitRight, latest]);

  useEffect(() => {
    const target = visible && covered ? 1 : 0;
    // An open sheet that is uncovered stays at scale 0.94 for 180 ms before it grows back; being
    // covered shrinks it at once.
    receded.set(withDelay(visible && !covered ? 180 : 0, withTiming(target, OPEN)));
  }, [visible, covered, receded]);

  // Made once, so that a render in the middle of a drag doesn't replace the responder. That is why
  // the handlers read the options through `latest`.
  const [gestures] = useState(() => {
    const comeBack = () => {
      exitRight.set(0);
      dragX.set(withTiming(0, RETURN));
      dragY.set(withTiming(0, RETURN));
    };
    const close = () => {
      latest.current.onClose();
      setTimeout(() => latest.current.visible && comeBack(), REFUSED_AFTER_MS);
    };
    return {
      handle: PanResponder.create({
        onStartShouldSetPanResponder: () => true,
        onMoveShouldSetPanResponder: (_, { dy }) => Math.abs(dy) > 2,
        onPanResponderTerminationRequest: () => false,
        onPanResponderGrant: dismissKeyboard,
        onPanResponderMove: (_, { dy }) => dragY.set(Math.max(0, dy)),
        onPanResponderRelease: (_, { dy, vy }) => (isPulledShut(dy, vy) ? close() : comeBack()),
        onPanResponderTerminate: comeBack,
      }).panHandlers,
      swipe: {
        onDrag: (offset: number) => dragX.set(offset === 0 ? withTiming(0, RETURN) : offset),
        onBack: () => {
          const { onSwipeBack } = latest.current;
          if (onSwipeBack) {
            onSwipeBack();
            comeBack();
          } else {
            // The slide out now goes sideways by the window's width instead of down by `RISE`.
            // `comeBack` resets this if the owner keeps the sheet open.
            exitRight.set(1);
            close();
          }
        },
        enabled: () => latest.current.visible && !latest.current.covered,
      },
    };
  });

  // The scrim fades with the drag, but by 0.6 at most: 300 down leaves half of it, 600 down still
  // leaves 0.4.
  const scrimStyle = useAnimatedStyle(() => ({
    opacity: progress.get() * (1 - Math.min(dragY.get() / 600 + dragX.get() / 700, 0.6)),
  }));
  const sheetStyle = useAnimatedStyle(() => {
    const hidden = 1 - progress.get();
    return {
      transform: [
        { translateX: dragX.get() + hidden * width * exitRight.get() },
        { translateY: hidden * RISE * (1 - exitRight.get()) + dragY.get() },
        { scale: 1 - 0.06 * receded.get() },
      ],
    };
  });
  return {
    scrimStyle,
    sheetStyle,
    handle: gestures.handle,
    swipe: useSwipeBack(gestures.swipe),
  };
}
