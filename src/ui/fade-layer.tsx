import { type ReactNode, useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { useLatest } from '@/lib/use-latest';

import { FADE_IN_MS, FADE_OUT_MS, liftEasing } from './capsule';
import { useOverlayLock } from './overlay';
import { useMounted } from './use-mounted';
import { WindowLayer } from './window-layer';

/** A phone has let its window go by then, and may open the next one. */
const AFTER_FADING_MS = 80;

interface FadeLayerProps {
  visible: boolean;
  onBack: () => void;
  /** Gone: the moment for the next layer, or for the camera. */
  onClosed?: () => void;
  color: string;
  /** What it shows must last until it is gone. */
  children: ReactNode;
}

/** Covers the whole app, and fades in and out. */
export function FadeLayer({ visible, onBack, onClosed, color, children }: FadeLayerProps) {
  const { mounted, leave } = useMounted(visible);
  const shown = useSharedValue(0);
  const latest = useLatest({ leave, onClosed });
  useOverlayLock(visible);
  useEffect(() => {
    if (!mounted) return;
    const fade = { duration: visible ? FADE_IN_MS : FADE_OUT_MS, easing: liftEasing };
    shown.set(withTiming(visible ? 1 : 0, fade));
    if (visible) return;
    const timer = setTimeout(() => {
      latest.current.leave();
      // Leaving ends this effect, which must not take the news along.
      setTimeout(() => latest.current.onClosed?.(), AFTER_FADING_MS);
    }, FADE_OUT_MS);
    return () => clearTimeout(timer);
  }, [mounted, visible, shown, latest]);
  const style = useAnimatedStyle(() => ({ opacity: shown.get() }));
  if (!mounted) return null;
  return (
    <WindowLayer onBack={onBack} open={visible}>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: color, pointerEvents: visible ? 'auto' : 'none' },
          style,
        ]}
      >
        {children}
      </Animated.View>
    </WindowLayer>
  );
}
