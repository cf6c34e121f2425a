import { useState } from 'react';
import { PanResponder, type PanResponderCallbacks } from 'react-native';
import { type SharedValue, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useLatest } from '@/lib/use-latest';
import { feelMediumImpact } from '@/platform/haptics';

/** How long an item is held before it can be dragged. */
export const LONG_PRESS_MS = 350;

/**
 * `pressOut` is also called when the container takes over the touch, because the held item moves.
 * If the container hasn't done so after this time, the drag is cancelled.
 */
const CLAIM_MS = 60;

const BACK = { stiffness: 180, damping: 20, mass: 1 };

interface DragHandlers {
  /** `x`: where the finger is in the window. */
  onMove: (id: string, dx: number, dy: number, x: number) => void;
  /** Returns whether the item stays where it was dropped. Otherwise it springs back. */
  onEnd: (id: string, cancelled: boolean) => boolean;
}

interface DragView {
  begin: (id: string) => void;
  move: (dx: number, dy: number) => void;
  settle: (stays: boolean) => void;
}

/**
 * Follows a drag from the long press of an item to its drop. While the item moves, the container
 * handles the touch.
 */
export function longPressDrag(handlers: () => DragHandlers, view: DragView) {
  let drag: { id: string; from: { x: number; y: number } | null } | null = null;

  const end = (cancelled: boolean) => {
    if (!drag) return;
    const { id } = drag;
    drag = null;
    view.settle(handlers().onEnd(id, cancelled));
  };
  const wanted = () => drag !== null;
  const callbacks: PanResponderCallbacks = {
    onMoveShouldSetPanResponder: wanted,
    onMoveShouldSetPanResponderCapture: wanted,
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant({ nativeEvent: { pageX: x, pageY: y } }) {
      if (drag) drag.from = { x, y };
    },
    onPanResponderMove({ nativeEvent: { pageX, pageY } }) {
      if (!drag?.from) return;
      const [dx, dy] = [pageX - drag.from.x, pageY - drag.from.y];
      view.move(dx, dy);
      handlers().onMove(drag.id, dx, dy, pageX);
    },
    onPanResponderRelease: () => end(false),
    onPanResponderTerminate: () => end(true),
  };
  return {
    callbacks,
    start(id: string) {
      drag = { id, from: null };
      view.begin(id);
    },
    pressOut() {
      const pressed = drag;
      setTimeout(() => pressed && pressed === drag && !pressed.from && end(true), CLAIM_MS);
    },
  };
}

export interface LongPressDrag {
  /** The item that is dragged, until it has settled. */
  dragId: string | null;
  xy: { x: SharedValue<number>; y: SharedValue<number> };
  panHandlers: object;
  start: (id: string) => void;
  onPressOut: () => void;
}

/** Lets an item of a container be dragged once it was held; spread `panHandlers` on the container. */
export function useLongPressDrag(handlers: DragHandlers): LongPressDrag {
  const latest = useLatest(handlers);
  const [dragId, setDragId] = useState<string | null>(null);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const [{ panHandlers, start, onPressOut }] = useState(() => {
    const place = (dx: number, dy: number) => {
      x.set(dx);
      y.set(dy);
    };
    const settled = () => setDragId(null);
    const drag = longPressDrag(() => latest.current, {
      begin(id) {
        feelMediumImpact();
        place(0, 0);
        setDragId(id);
      },
      move: place,
      settle(stays) {
        if (stays) {
          place(0, 0);
          return settled();
        }
        x.set(withSpring(0, BACK));
        y.set(withSpring(0, BACK, (finished) => finished && scheduleOnRN(settled)));
      },
    });
    const responder = PanResponder.create(drag.callbacks);
    return { panHandlers: responder.panHandlers, start: drag.start, onPressOut: drag.pressOut };
  });
  return { dragId, xy: { x, y }, panHandlers, start, onPressOut };
}
