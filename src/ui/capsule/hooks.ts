import { useEffect, useRef, useState } from 'react';
import { css, cubicBezier } from 'react-native-reanimated';

import { type Notice } from '@/capsule';
import { useLatest } from '@/lib/use-latest';

import { useEndless } from '../use-endless';
import { SETTLE_MS, SPIN_PERIOD_MS, SPIN_SETTLE_MS, SWAP_DELAY_MS } from './motion';

/**
 * Returns a new value only once it has stayed the same for `delay` ms. While `immediate`, it
 * follows at once.
 */
export function useDeferred<T>(value: T, delay: number, immediate = false): T {
  const [held, setHeld] = useState({ value });
  if (immediate && !Object.is(held.value, value)) setHeld({ value });
  useEffect(() => {
    const timer = setTimeout(
      () => setHeld((was) => (Object.is(was.value, value) ? was : { value })),
      delay,
    );
    return () => clearTimeout(timer);
  }, [value, delay]);
  return immediate ? value : held.value;
}

interface Keyed<T> {
  value: T;
  key: string;
}

/** Keeps showing a glyph until the label swaps, so that both change together. */
export function useGlyphLatch<T>(value: T, key: string, initial?: Keyed<T>) {
  const [held, setHeld] = useState(initial ?? { value, key });
  const latest = useLatest({ value, key });
  return {
    shown: held.key === key ? value : held.value,
    shownKey: held.key,
    onSwap: () => setHeld(latest.current),
    set: (next: T, nextKey: string) => setHeld({ value: next, key: nextKey }),
  };
}

const turnFrom = (degrees: number) => ({
  from: { transform: [{ rotate: `${degrees}deg` }] },
  to: { transform: [{ rotate: '360deg' }] },
});

const turning = {
  animationName: css.keyframes(turnFrom(0)),
  animationDuration: SPIN_PERIOD_MS,
  animationIterationCount: 'infinite' as const,
  animationTimingFunction: 'linear' as const,
};

const lastTurn = (spunMs: number) => ({
  animationName: turnFrom((360 * (spunMs % SPIN_PERIOD_MS)) / SPIN_PERIOD_MS),
  animationDuration: SPIN_SETTLE_MS,
  // The same curve as `liftEasing`.
  animationTimingFunction: cubicBezier(1 / 3, 1, 2 / 3, 1),
});

/** The style of a view that turns while active, and completes the turn once it no longer is. */
export const useSpinSettle = (active: boolean) => useEndless(active, turning, lastTurn);

/** A label taken over from another capsule rests a little longer before its first change. */
export function useSettleDelay(handedOver: boolean) {
  const [delay, setDelay] = useState(handedOver ? SETTLE_MS : SWAP_DELAY_MS);
  return { delay, settled: () => setDelay(SWAP_DELAY_MS) };
}

/** Follows a value until it is frozen. */
export function useFrozen<T>(value: T, frozen: boolean): T {
  const [held, setHeld] = useState({ value });
  if (frozen || Object.is(held.value, value)) return held.value;
  setHeld({ value });
  return value;
}

/**
 * Swaps the look when it changes and the label doesn't. When the label changes as well,
 * `TypedLabel` calls the swap, so that both change together.
 */
export function useSwapAlone(
  lookKey: string,
  label: string,
  swap: () => void,
  labelBefore = label,
): void {
  const before = useRef(labelBefore);
  const latest = useLatest(swap);
  useEffect(() => {
    const alone = before.current === label;
    before.current = label;
    if (!alone) return;
    const timer = setTimeout(() => latest.current(), SWAP_DELAY_MS);
    return () => clearTimeout(timer);
  }, [lookKey, label, latest]);
}

/** If the capsule changes by itself, a tap within this time was meant for what it said before. */
const NOTICED_AFTER_MS = 400;

/**
 * The notice that the user has seen by now. Notices come and go by themselves, and a finger may
 * already be on its way to the button. So for a moment, the button keeps its former name for screen
 * readers, and a tap does what that name says.
 */
export function useSeenNotice(notice: Notice | null) {
  const [seen, setSeen] = useState(notice);
  useEffect(() => {
    const timer = setTimeout(() => setSeen(notice), NOTICED_AFTER_MS);
    return () => clearTimeout(timer);
  }, [notice]);
  return [seen, setSeen] as const;
}
