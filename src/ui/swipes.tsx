import { type ReactNode, useState } from 'react';
import {
  type GestureResponderEvent,
  PanResponder,
  type PanResponderCallbacks,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';

import { useLatest } from '@/lib/use-latest';

import { overlayCount } from './overlay';

type Direction = 'prev' | 'next';

interface KeepSwipeOptions {
  enabled?: boolean;
  /** Whether the region has nothing left to show in that direction. */
  atEnd?: (direction: Direction) => boolean;
}

/** The innermost region under the finger that wants sideways moves for itself. */
let kept: (() => KeepSwipeOptions) | null = null;

const clearKept = () => void (kept = null);

function isKept(direction: Direction): boolean {
  const region = kept?.();
  return !!region && region.enabled !== false && !region.atEnd?.(direction);
}

const CLAIM = 12;
const FAR = 48;
const FLICK = 20;
const FLICK_SPEED = 0.3;

const isSideways = (dx: number, dy: number) =>
  Math.abs(dx) > CLAIM && Math.abs(dx) > 1.5 * Math.abs(dy);

const isComplete = (dx: number, vx: number) => dx > FAR || (vx > FLICK_SPEED && dx > FLICK);

interface SwipeTabsOptions {
  enabled?: boolean | (() => boolean);
  onNext?: () => void;
  onPrev?: () => void;
}

export function tabSwipe(options: () => SwipeTabsOptions): PanResponderCallbacks {
  const enabled = () => {
    const { enabled: now = true } = options();
    return typeof now === 'function' ? now() : now;
  };
  return {
    onMoveShouldSetPanResponder: (_, { dx, dy }) =>
      enabled() && overlayCount() === 0 && isSideways(dx, dy) && !isKept(dx > 0 ? 'prev' : 'next'),
    onPanResponderTerminationRequest: () => false,
    onPanResponderRelease: (_, { dx, vx }) => {
      if (!enabled() || !isComplete(Math.abs(dx), Math.abs(vx))) return;
      if (dx < 0) options().onNext?.();
      else options().onPrev?.();
    },
  };
}

/** A sideways flick goes to the next or previous tab; spread the handlers on the tabs' area. */
export function useSwipeTabs(options: SwipeTabsOptions) {
  const latest = useLatest(options);
  const [handlers] = useState(() => ({
    ...PanResponder.create(tabSwipe(() => latest.current)).panHandlers,
    onTouchStartCapture: clearKept,
  }));
  return handlers;
}

/**
 * Keeps sideways moves for the region that gets these handlers. The start of a touch runs from the
 * outermost view inwards, so the innermost region has the last word.
 */
export function useKeepSwipe(options: KeepSwipeOptions) {
  const latest = useLatest(options);
  const [handlers] = useState(() => ({
    onTouchStartCapture: () => void (kept = () => latest.current),
  }));
  return handlers;
}

/**
 * Stands around something that scrolls or drags sideways. Until that is at its end, a swipe over it
 * neither changes the tab nor goes back.
 */
export function KeepSwipe({
  children,
  style,
  ...options
}: KeepSwipeOptions & { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return (
    <View style={style} {...useKeepSwipe(options)}>
      {children}
    </View>
  );
}

interface SwipeBackOptions {
  onBack: () => void;
  /** How far to the right the finger is. 0 when the swipe is given up. */
  onDrag?: (offset: number) => void;
  enabled?: () => boolean;
}

/** Watches touches and never claims them, so that what lies under the finger keeps working. */
export function swipeBack(options: () => SwipeBackOptions) {
  let start = { x: 0, y: 0 };
  let last = { x: 0, at: 0, speed: 0 };
  let phase: 'waiting' | 'dragging' | 'dead' = 'dead';

  const cancel = (next: typeof phase) => {
    if (phase === 'dragging') options().onDrag?.(0);
    phase = next;
  };
  const mayStart = () => (options().enabled?.() ?? true) && !isKept('prev');

  return {
    onTouchStartCapture({ nativeEvent }: GestureResponderEvent) {
      clearKept();
      const { pageX, pageY } = nativeEvent.touches[0] ?? nativeEvent;
      if (nativeEvent.touches.length > 1) return cancel('dead');
      start = { x: pageX, y: pageY };
      last = { x: pageX, at: Date.now(), speed: 0 };
      phase = 'waiting';
    },
    onTouchMove({ nativeEvent }: GestureResponderEvent) {
      if (phase === 'dead') return;
      if (nativeEvent.touches.length > 1) return cancel('dead');
      const { pageX, pageY } = nativeEvent.touches[0] ?? nativeEvent;
      const dx = pageX - start.x;
      const dy = pageY - start.y;
      if (phase === 'waiting') {
        if (Math.abs(dy) > CLAIM && Math.abs(dy) >= Math.abs(dx)) phase = 'dead';
        if (phase === 'dead' || dx <= 0 || !isSideways(dx, dy)) return;
        phase = mayStart() ? 'dragging' : 'dead';
        if (phase === 'dead') return;
      }
      const now = Date.now();
      if (now > last.at) last = { x: pageX, at: now, speed: (pageX - last.x) / (now - last.at) };
      options().onDrag?.(Math.max(0, dx));
    },
    onTouchEnd({ nativeEvent }: GestureResponderEvent) {
      if (phase !== 'dragging') return;
      const { pageX } = nativeEvent.changedTouches[0] ?? nativeEvent;
      if (!isComplete((pageX ?? last.x) - start.x, last.speed)) return cancel('dead');
      phase = 'dead';
      options().onBack();
    },
    onTouchCancel: () => cancel('dead'),
  };
}

/** A drag to the right goes back; the content may follow the finger through `onDrag`. */
export function useSwipeBack(options: SwipeBackOptions) {
  const latest = useLatest(options);
  const [handlers] = useState(() => swipeBack(() => latest.current));
  return handlers;
}
