import { type ReactNode, useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { useLatest } from '@/lib/use-latest';

import { FADE_IN_MS, FADE_OUT_MS, liftEasing } from './capsule';
import { useOverlayLock } from './overlay';
import { useMounted } from './use-mounted';
import { WindowLayer } from './window-layer';

/** After this time, a phone has removed the layer's window and can open the next one. */
const AFTER_FADING_MS = 80;

interface FadeLayerProps {
  visible: boolean;
  onBack: () => void;
  /** Called when the layer is gone. Only then can the next layer open, or the camera start. */
  onClosed?: () => void;
  color: string;
  /** Must stay as it is until the layer has faded out. */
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
      // `leave` ends this effect, which clears the first timer. This second one goes on, so that
      // `onClosed` is still called.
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
