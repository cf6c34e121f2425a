import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { type CapsuleRect, getCapsuleRect, setCapsuleHandoffLift, setCapsuleRect } from '@/capsule';
import { useLatest } from '@/lib/use-latest';
import { passesWheel } from '@/platform/passes-wheel';

import { TouchThrough } from '../touch-through';
import { useKeyboardHeight } from '../use-keyboard-height';
import { FADE_IN_MS, FADE_OUT_MS, LIFT, liftEasing } from './motion';
import { KEYBOARD_GAP, useCapsuleBaseBottom } from './placement';
import { CAPSULE_MARGIN, useCapsuleStyles } from './styles';

/** After this time nothing moves within the row any more, so its place can be measured. */
const MEASURE_AFTER_MS = 320;

interface FloatingCapsuleProps {
  visible?: boolean;
  children: ReactNode;
  /**
   * How far the capsule stands above its usual place. While the keyboard is open, the capsule
   * stands right above the keyboard instead.
   */
  lift?: number;
  keyboardAware?: boolean;
  pointerEvents?: 'none' | 'box-none';
  /** Starts where the capsule before it stood. */
  handoff?: boolean;
  enter?: 'instant' | 'fade';
  exit?: 'instant' | 'fade';
  /** Called when the capsule is gone, after `visible` has become false. */
  onHidden?: () => void;
}

/**
 * How high the last capsule stood above the usual place. Null if that is too far away for this one
 * to glide from there.
 */
function handedLift(restingBottom: number): number | null {
  const rect = getCapsuleRect();
  if (!rect || rect.h <= 0) return null;
  const gap = restingBottom - (rect.y + rect.h);
  return gap > -60 && gap < 400 ? gap : null;
}

/** Holds a capsule at the bottom of the screen, above the safe area and the keyboard. */
export function FloatingCapsule({
  visible = true,
  children,
  lift = 0,
  keyboardAware = true,
  pointerEvents = 'box-none',
  handoff = true,
  enter = 'instant',
  exit = 'instant',
  onHidden,
}: FloatingCapsuleProps) {
  const s = useCapsuleStyles();
  const base = useCapsuleBaseBottom();
  const window = useWindowDimensions();
  const keyboard = useKeyboardHeight(keyboardAware);
  const target = keyboard > 0 ? keyboard + KEYBOARD_GAP - base : lift;

  const [startLift] = useState(() => (handoff ? handedLift(window.height - base) : null));
  const raised = useSharedValue(startLift ?? target);
  useEffect(() => raised.set(withTiming(target, LIFT)), [target, raised]);

  const [mounted, setMounted] = useState(visible);
  if (visible && !mounted) setMounted(true);
  const opacity = useSharedValue(visible && enter === 'instant' ? 1 : 0);
  const wasVisible = useRef(visible);
  const latest = useLatest({ onHidden, exit, target });
  useEffect(() => {
    const hides = !visible && wasVisible.current;
    wasVisible.current = visible;
    const hide = () => {
      setMounted(false);
      latest.current.onHidden?.();
    };
    if (visible) {
      opacity.set(withTiming(1, { duration: FADE_IN_MS, easing: liftEasing }));
    } else if (hides && latest.current.exit === 'fade') {
      const fade = { duration: FADE_OUT_MS, easing: liftEasing };
      opacity.set(withTiming(0, fade, (finished) => finished && scheduleOnRN(hide)));
    } else if (hides) {
      opacity.set(0);
      hide();
    }
  }, [visible, opacity, latest]);

  const row = useRef<View>(null);
  const measuring = useRef<ReturnType<typeof setTimeout>>(undefined);
  const measured = useRef<{ rect: CapsuleRect; lift: number }>(undefined);
  const measureSoon = () => {
    clearTimeout(measuring.current);
    measuring.current = setTimeout(() => {
      row.current?.measureInWindow((x, y, w, h) => {
        if (!(w > 0 && h > 0)) return;
        measured.current = { rect: { x, y, w, h }, lift: latest.current.target };
        setCapsuleRect(measured.current.rect);
      });
    }, MEASURE_AFTER_MS);
  };
  useEffect(
    () => () => {
      clearTimeout(measuring.current);
      const { target: at } = latest.current;
      setCapsuleHandoffLift(at);
      if (!measured.current || getCapsuleRect() !== measured.current.rect) return;
      const { rect, lift: before } = measured.current;
      if (at !== before) setCapsuleRect({ ...rect, y: rect.y + before - at });
    },
    [latest],
  );

  const hostStyle = useAnimatedStyle(() => ({ transform: [{ translateY: -raised.get() }] }));
  const fadeStyle = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ scale: 0.92 + 0.08 * opacity.get() }],
  }));
  if (!mounted) return null;
  return (
    <TouchThrough
      off={!visible || pointerEvents === 'none'}
      style={[s.host, { bottom: base }, hostStyle]}
    >
      <TouchThrough style={[s.hostFade, fadeStyle]}>
        <View
          ref={row}
          pointerEvents="box-none"
          // Without `maxWidth`, a long text would push the row beyond the window in a browser.
          style={[s.row, { maxWidth: window.width - 2 * CAPSULE_MARGIN }]}
          onLayout={measureSoon}
          {...passesWheel}
        >
          {children}
        </View>
      </TouchThrough>
    </TouchThrough>
  );
}
