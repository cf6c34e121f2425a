import { useIsFocused } from 'expo-router';
import { type Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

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
  const moves = !useReducedMotion();
  const sweep = {
    animationName: {
      from: { transform: [{ translateY: 0 }] },
      to: { transform: [{ translateY: height - UP_TO - FROM }] },
    },
    animationDuration: sweepMs,
    animationDirection: 'alternate' as const,
    animationIterationCount: 'infinite' as const,
    animationTimingFunction: 'ease-in-out' as const,
    animationPlayState: useIsFocused() ? ('running' as const) : ('paused' as const),
  };
  return <Animated.View style={[s.line, moves && sweep]} />;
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
    top: FROM,
    left: 14,
    right: 14,
    height: 2,
    borderRadius: 1,
    backgroundColor: c.scanLine,
    boxShadow: `0px 0px 18px ${hexA(c.scanLine, 0.7)}`,
  },
}));
