import { type Ref, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import { hexA, themedStyles, whiteA } from '@/ui/theme';

import { Corners } from './corner';
import { COVER_FRAME_TOP } from './sizes';

interface Size {
  width: number;
  height: number;
}

interface BarcodeFrameProps {
  size: Size;
  sweepMs: number;
  /** True while the user has to choose something before anything is scanned. */
  dim?: boolean;
}

/** Where the barcode goes, with a line that moves up and down as if it searched. */
export function BarcodeFrame({ size, sweepMs, dim = false }: BarcodeFrameProps) {
  return (
    <View style={[size, { opacity: dim ? 0.35 : 1, pointerEvents: 'none' }]}>
      <Corners radius={10} />
      {!dim && <ScanLine height={size.height} sweepMs={sweepMs} />}
    </View>
  );
}

const [FROM, UP_TO] = [12, 14];

function ScanLine({ height, sweepMs }: { height: number; sweepMs: number }) {
  const s = useStyles();
  const swept = useSharedValue(0);
  useEffect(() => {
    const way = { duration: sweepMs, easing: Easing.inOut(Easing.quad) };
    swept.set(withRepeat(withTiming(1, way), -1, true));
  }, [swept, sweepMs]);
  const way = height - UP_TO - FROM;
  const style = useAnimatedStyle(() => ({
    transform: [{ translateY: FROM + swept.get() * way }],
  }));
  return <Animated.View style={[s.line, style]} />;
}

interface CoverFrameProps {
  size: Size;
  ref?: Ref<View>;
}

/** Where the cover goes. The photo is cut to this frame. */
export const CoverFrame = ({ size, ref }: CoverFrameProps) => (
  <View ref={ref} collapsable={false} style={[styles.cover, size]}>
    <Corners radius={12} outside={2} />
  </View>
);

const styles = StyleSheet.create({
  cover: {
    // This frame stands right under the title, while others stand in the middle.
    marginTop: COVER_FRAME_TOP,
    marginBottom: 'auto',
    borderRadius: 12,
    backgroundColor: whiteA(0.05),
    pointerEvents: 'none',
  },
});

const useStyles = themedStyles((c) => ({
  line: {
    position: 'absolute',
    top: 0,
    left: 14,
    right: 14,
    height: 2,
    borderRadius: 1,
    backgroundColor: c.scanLine,
    boxShadow: `0px 0px 18px ${hexA(c.scanLine, 0.7)}`,
  },
}));
