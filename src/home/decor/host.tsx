/*
 * Lets a component deep inside the tabs draw above them. `HomeDecorOverlay` passes its children
 * through the context to the state of `HomeDecorHost`, which draws them in a layer on top. That
 * layer moves with the shelf tab, whose place is reported through `noteShelfTabPlace`.
 */
import { createContext, type ReactNode, use, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { signal, useSignal } from '@/lib/signal';
import { type TabPlace, useTabSlide } from '@/ui/tab-slide';

const shelfTab = signal<TabPlace>(0);
export const noteShelfTabPlace = shelfTab.set;

/**
 * Without a host around it, an overlay's children are dropped silently.
 */
const ShowAbove = createContext<(element: ReactNode) => void>(() => {});

/** Draws the children of `HomeDecorOverlay` above all tabs and the tab bar. */
export function HomeDecorHost({ children }: { children: ReactNode }) {
  const [above, setAbove] = useState<ReactNode>(null);
  const slide = useTabSlide(useSignal(shelfTab));
  return (
    <ShowAbove value={setAbove}>
      <View style={s.host}>
        {children}
        <Animated.View pointerEvents="box-none" style={[s.above, slide]}>
          {above}
        </Animated.View>
      </View>
    </ShowAbove>
  );
}

/** Shows its children in the `HomeDecorHost`, and nothing in its own place. */
export function HomeDecorOverlay({ children }: { children: ReactNode }) {
  const show = use(ShowAbove);
  useLayoutEffect(() => show(children), [show, children]);
  // The clearing has its own effect. As a cleanup of the effect above, it would run at every
  // change of the children, not just when the overlay goes away.
  useLayoutEffect(() => () => show(null), [show]);
  return null;
}

const s = StyleSheet.create({
  host: { flex: 1 },
  above: { ...StyleSheet.absoluteFill, zIndex: 30 },
});
