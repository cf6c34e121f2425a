/*
 * Holds back a change of glyph until the old one has shrunk to nothing, then springs the new one
 * up. State keeps the glyph that is on the screen, and its key tells whether it is still the
 * wanted one. The spin sits on an inner view, apart from the scale.
 */
import { type ReactNode, useEffect, useState } from 'react';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useLatest } from '@/lib/use-latest';

import { type useSpinSettle } from './hooks';
import { GLYPH_SHRINK_MS, POP_SPRING } from './motion';

const SHRINK = { duration: GLYPH_SHRINK_MS, easing: Easing.in(Easing.quad) };

interface GlyphSwapProps {
  glyphKey: string;
  /** Turns the glyph while busy. */
  spin?: ReturnType<typeof useSpinSettle>;
  children: ReactNode;
}

/** The old glyph shrinks away and the new one pops up in its place. */
export function GlyphSwap({ glyphKey, spin, children }: GlyphSwapProps) {
  const [drawn, setDrawn] = useState({ key: glyphKey, glyph: children });
  const isDrawn = drawn.key === glyphKey;
  // While the key stays the same, this follows new children, so a later shrink shows their last
  // form.
  if (isDrawn && drawn.glyph !== children) setDrawn({ key: glyphKey, glyph: children });

  const latest = useLatest({ key: glyphKey, glyph: children });
  const scale = useSharedValue(1);
  useEffect(() => {
    const swap = () => setDrawn(latest.current);
    // If the key returns mid-shrink, the spring replaces the shrink, `finished` is false and
    // nothing is swapped.
    if (isDrawn) scale.set(withSpring(1, POP_SPRING));
    else scale.set(withTiming(0, SHRINK, (finished) => finished && scheduleOnRN(swap)));
  }, [isDrawn, glyphKey, latest, scale]);

  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  const glyph = isDrawn ? children : drawn.glyph;
  if (!glyph) return null;
  return (
    <Animated.View style={style}>
      <Animated.View style={spin}>{glyph}</Animated.View>
    </Animated.View>
  );
}
