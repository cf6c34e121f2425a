import { type RefObject, useEffect, useRef, useState } from 'react';
import { PanResponder, type ScrollView } from 'react-native';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';

import { moved } from '@/lib/moved';
import { useHandler } from '@/lib/use-handler';
import { feelMediumImpact } from '@/platform/haptics';

import { landingAt, shiftOf } from './row-places';

/** The list scrolls by itself when the finger is this near to its upper or lower edge. */
const EDGE = 70;
const STEP = 9;
const TICK_MS = 16;

interface RowDragOptions {
  order: string[];
  setOrder: (order: string[]) => void;
  scroller: RefObject<ScrollView | null>;
  /**
   * How far the list is scrolled (`y`), where in the window its visible part lies (`top`,
   * `height`), and how tall it is in full (`content`).
   */
  frame: RefObject<{ y: number; top: number; height: number; content: number }>;
}

export interface RowDrag {
  /** The handlers of a row's handle. */
  handle: (id: string) => object;
  /** To be called with a row's height each time the row is laid out. */
  measure: (id: string, height: number) => void;
  liftedId: string | null;
  /** How far the lifted row is from its place. */
  offset: SharedValue<number>;
  shift: (at: number) => number;
  /** One place up or down, without dragging. */
  step: (id: string, by: -1 | 1) => void;
}

/** Puts rows of any height in order: one is lifted, the others make room. */
export function useRowDrag({ order, setOrder, scroller, frame }: RowDragOptions): RowDrag {
  const [drag, setDrag] = useState<{ id: string; from: number; hover: number } | null>(null);
  const [heights] = useState(() => new Map<string, number>());
  const heightOf = (id: string) => heights.get(id) ?? 0;
  const offset = useSharedValue(0);
  const finger = useRef({ dy: 0, y: 0, startScroll: 0 });

  const follow = useHandler(() => {
    if (!drag) return;
    const { dy, startScroll } = finger.current;
    const by = dy + frame.current.y - startScroll;
    offset.set(by);
    const hover = landingAt(order.map(heightOf), drag.from, by);
    if (hover !== drag.hover) setDrag({ ...drag, hover });
  });
  const lift = useHandler((id: string) => {
    const from = order.indexOf(id);
    finger.current = { dy: 0, y: 0, startScroll: frame.current.y };
    offset.set(0);
    feelMediumImpact();
    setDrag({ id, from, hover: from });
  });
  const drop = useHandler(() => {
    if (drag && drag.hover !== drag.from) setOrder(moved(order, drag.from, drag.hover));
    offset.set(0);
    setDrag(null);
  });

  const isDragging = drag !== null;
  useEffect(() => {
    if (!isDragging) return;
    const timer = setInterval(() => {
      const { y, top, height, content } = frame.current;
      const { dy } = finger.current;
      const at = finger.current.y - top;
      const most = Math.max(0, content - height);
      // The list scrolls only once the finger has moved towards the edge. Otherwise it would run
      // off as soon as a row near an edge is lifted.
      const by = at < EDGE && dy < 0 ? -STEP : at > height - EDGE && dy > 0 ? STEP : 0;
      const next = Math.min(most, Math.max(0, y + by));
      if (next === y) return;
      frame.current.y = next;
      scroller.current?.scrollTo({ y: next, animated: false });
      follow();
    }, TICK_MS);
    return () => clearInterval(timer);
  }, [isDragging, frame, scroller, follow]);

  const [handles] = useState(() => new Map<string, object>());
  const handle = useHandler((id: string) => {
    const known = handles.get(id);
    if (known) return known;
    const { panHandlers } = PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => lift(id),
      onPanResponderMove(_, { dy, moveY }) {
        finger.current = { ...finger.current, dy, y: moveY };
        follow();
      },
      onPanResponderRelease: drop,
      onPanResponderTerminate: drop,
    });
    handles.set(id, panHandlers);
    return panHandlers;
  });

  return {
    handle,
    measure: useHandler((id: string, height: number) => void heights.set(id, height)),
    liftedId: drag?.id ?? null,
    offset,
    shift: (at) => (drag ? shiftOf(at, drag.from, drag.hover, heightOf(drag.id)) : 0),
    step: useHandler((id: string, by: -1 | 1) => {
      const from = order.indexOf(id);
      const passed = order[from + by];
      if (drag || from < 0 || !passed) return;
      setOrder(moved(order, from, from + by));
      // The list scrolls along, so that the row stays where the user sees it.
      const y = Math.max(0, frame.current.y + by * heightOf(passed));
      scroller.current?.scrollTo({ y, animated: false });
    }),
  };
}
