import { createContext, type ReactNode, use, useLayoutEffect, useState } from 'react';
import { Animated, StyleSheet, useWindowDimensions, View } from 'react-native';

import { signal, useSignal } from '@/lib/signal';

/** Where the shelf tab is while the tabs slide: 0 in its place, -1 and 1 beside it. */
const homeProgress = signal<Animated.Value | null>(null);

/** Called while the tabs are being drawn, when nothing else may change yet. */
export const noteHomeTabProgress = (progress: Animated.Value): void =>
  queueMicrotask(() => homeProgress.set(progress));

const ShowAbove = createContext<(element: ReactNode) => void>(() => {});

/** Draws above all tabs, and above their bar, what the shelf tab hands over. */
export function HomeDecorHost({ children }: { children: ReactNode }) {
  const [above, setAbove] = useState<ReactNode>(null);
  const { width } = useWindowDimensions();
  const progress = useSignal(homeProgress);
  const translateX = progress?.interpolate({
    inputRange: [-1, 0, 1],
    outputRange: [-width, 0, width],
  });
  return (
    <ShowAbove value={setAbove}>
      <View style={s.host}>
        {children}
        <Animated.View style={[s.above, translateX && { transform: [{ translateX }] }]}>
          {above}
        </Animated.View>
      </View>
    </ShowAbove>
  );
}

/** Shows its children there, and nothing where it stands. */
export function HomeDecorOverlay({ children }: { children: ReactNode }) {
  const show = use(ShowAbove);
  useLayoutEffect(() => show(children), [show, children]);
  useLayoutEffect(() => () => show(null), [show]);
  return null;
}

const s = StyleSheet.create({
  host: { flex: 1 },
  above: { ...StyleSheet.absoluteFill, zIndex: 30, pointerEvents: 'box-none' },
});
