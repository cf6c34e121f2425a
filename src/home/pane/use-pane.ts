/*
 * Moves a pane between two resting places, by call or by drag. `position` holds the logical place
 * and changes at once, while `progress` runs between 0 and 1 for the drawing. During a drag just
 * `progress` follows the finger, and on release `set` settles both. One responder takes upward
 * drags while the pane is down, the other downward drags while it is raised.
 */
import { useState } from 'react';
import { Keyboard, PanResponder, type PanResponderGestureState } from 'react-native';
import { Easing, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';

import { type Signal, signal, useSignal } from '@/lib/signal';
import { useLatest } from '@/lib/use-latest';
import { feelLightImpact } from '@/platform/haptics';

/** Where the book pane is: down, below the first page (0), or raised over that page (1). */
export type PanePosition = 0 | 1;

const RAISE = { duration: 380, easing: Easing.out(Easing.cubic) };
const LOWER = { damping: 20, stiffness: 170, mass: 1 };

/**
 * With `least` 10 and `steep` 1.2, a move of dy -15 and dx 13 is refused, because 15 is less than
 * 15.6.
 */
const isVertical = ({ dx, dy }: PanResponderGestureState, least: number, steep: number) =>
  Math.abs(dy) > least && Math.abs(dy) > steep * Math.abs(dx);

/** `shift` is how far the pane travels. */
export function usePane(shift: number) {
  // A signal, not a state: a move only redraws the parts that follow the position, and no list.
  const [position] = useState(() => signal<PanePosition>(0));
  const progress = useSharedValue(0);
  // The responders are created once, so they read the travel from here at each move instead of
  // keeping the first `shift`.
  const travel = useLatest(shift);

  const [moves] = useState(() => {
    const set = (next: PanePosition) => {
      if (next === 0) Keyboard.dismiss();
      position.set(next);
      progress.set(next === 1 ? withTiming(1, RAISE) : withSpring(0, LOWER));
    };
    const raise = () => set(1);
    const lower = () => {
      if (position.get() === 0) return;
      feelLightImpact();
      set(0);
    };
    const raiseAtOnce = () => {
      position.set(1);
      progress.set(1);
    };
    const drag = (to: number) => progress.set(Math.min(1, Math.max(0, to)));

    const refuse = () => false;
    const heroDrag = PanResponder.create({
      onMoveShouldSetPanResponder: (_, move) =>
        position.get() === 0 && move.dy < 0 && isVertical(move, 10, 1.2),
      onPanResponderMove: (_, { dy }) => drag(-dy / travel.current),
      // With a travel of 500, letting go at dy -90 gives 0.18 and raises the pane. At -70 it gives
      // 0.14 and the pane drops back, unless the flick was fast enough.
      onPanResponderRelease: (_, { dy, vy }) =>
        set(-dy / travel.current > 0.16 || vy < -0.45 ? 1 : 0),
      onPanResponderTerminate: () => set(0),
      onPanResponderTerminationRequest: refuse,
    });
    const headerDrag = PanResponder.create({
      onMoveShouldSetPanResponder: (_, move) =>
        position.get() === 1 && move.dy > 0 && isVertical(move, 12, 1.5),
      onPanResponderGrant: () => Keyboard.dismiss(),
      onPanResponderMove: (_, { dy }) => drag(1 - dy / travel.current),
      onPanResponderRelease: (_, { dy, vy }) => set(dy > 90 || vy > 0.6 ? 0 : 1),
      // A drag that is cut short returns to where it began.
      onPanResponderTerminate: () => set(1),
      onPanResponderTerminationRequest: refuse,
    });
    return {
      raise,
      lower,
      raiseAtOnce,
      heroHandlers: heroDrag.panHandlers,
      headerHandlers: headerDrag.panHandlers,
    };
  });
  return { position, progress, ...moves };
}

export type Pane = ReturnType<typeof usePane>;

export const usePanePosition = ({ position }: { position: Signal<PanePosition> }): PanePosition =>
  useSignal(position);
