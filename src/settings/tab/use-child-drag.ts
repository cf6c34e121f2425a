import { type RefObject, useEffect, useRef, useState } from 'react';
import { type ScrollView } from 'react-native';

import { setCurrentChildId } from '@/api/current-child';
import { errorText } from '@/api/errors';
import { Space } from '@/constants/metrics';
import { moved } from '@/lib/moved';
import { useHandler } from '@/lib/use-handler';
import { useLongPressDrag } from '@/ui/use-long-press-drag';
import { type Child, reorderChildren } from '@/store/children';
import { sync } from '@/sync';
import { useToast } from '@/ui/toast';

const EDGE = Space.page + 28;
const STEP = 7;
const TICK_MS = 16;

interface Strip {
  children: readonly Child[];
  currentId: string | null;
  pitch: number;
  window: number;
  scroller: RefObject<ScrollView | null>;
  /** How far the strip is scrolled, and how wide its content is. */
  place: RefObject<{ x: number; content: number }>;
}

/** Puts the children in order: one is lifted, the others make room, and the strip follows the finger. */
export function useChildDrag(strip: Strip) {
  const { children, currentId, pitch, window, scroller, place } = strip;
  const toast = useToast();
  /** The order after a drop. It is shown until the children are loaded again. */
  const [order, setOrder] = useState<{ of: readonly Child[]; shown: readonly Child[] } | null>(
    null,
  );
  const shown = order?.of === children ? order.shown : children;
  const [way, setWay] = useState<{ from: number; hover: number } | null>(null);
  const finger = useRef({ dx: 0, x: window / 2, startScroll: 0 });

  const reorder = async (next: readonly Child[]) => {
    // A user who has never chosen a child sees the first one. Storing that one as the choice keeps
    // it when the order changes.
    if (currentId) await setCurrentChildId(currentId);
    await reorderChildren(next.map(({ id }) => id));
  };
  const drag = useLongPressDrag({
    onMove(_, dx, __, x) {
      finger.current = { ...finger.current, dx, x };
      follow();
    },
    onEnd(_, cancelled) {
      setWay(null);
      if (!way || cancelled || way.hover === way.from) return false;
      const next = moved(shown, way.from, way.hover);
      setOrder({ of: children, shown: next });
      // The card begins at the finger and glides to its new place.
      drag.xy.x.set(offset() - (way.hover - way.from) * pitch);
      reorder(next).then(
        () => void sync(),
        (error) => toast.show(errorText(error), 'error'),
      );
      return false;
    },
  });
  const offset = () => finger.current.dx + place.current.x - finger.current.startScroll;
  const follow = useHandler(() => {
    if (!way) return;
    drag.xy.x.set(offset());
    const wanted = Math.round(way.from + offset() / pitch);
    const hover = Math.min(shown.length - 1, Math.max(0, wanted));
    if (hover !== way.hover) setWay({ ...way, hover });
  });

  const isDragging = way !== null;
  useEffect(() => {
    if (!isDragging) return;
    const timer = setInterval(() => {
      const { x, content } = place.current;
      const most = Math.max(0, content - window);
      const at = finger.current.x;
      const next =
        at < EDGE ? Math.max(0, x - STEP) : at > window - EDGE ? Math.min(most, x + STEP) : x;
      if (next === x) return;
      place.current.x = next;
      scroller.current?.scrollTo({ x: next, animated: false });
      follow();
    }, TICK_MS);
    return () => clearInterval(timer);
  }, [isDragging, window, place, scroller, follow]);

  return {
    shown,
    way,
    liftedId: drag.dragId,
    x: drag.xy.x,
    panHandlers: drag.panHandlers,
    onPressOut: drag.onPressOut,
    lift(at: number) {
      finger.current = { dx: 0, x: window / 2, startScroll: place.current.x };
      setWay({ from: at, hover: at });
      drag.start(shown[at]!.id);
    },
  };
}
