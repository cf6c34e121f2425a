import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { WHITE } from '@/ui/theme';

/** One corner of a camera frame; `style` says which, and how it is rounded. */
export const Corner = ({ style }: { style: StyleProp<ViewStyle> }) => (
  <View style={[styles.corner, style]} />
);

interface CornersProps {
  radius: number;
  /** How far they stand outside the frame. */
  outside?: number;
}

const WIDTH = 3;

/** The four marks around what the camera is to look at. */
export function Corners({ radius, outside = 0 }: CornersProps) {
  const [top, left] = [
    { top: -outside, borderTopWidth: WIDTH },
    { left: -outside, borderLeftWidth: WIDTH },
  ];
  const [bottom, right] = [
    { bottom: -outside, borderBottomWidth: WIDTH },
    { right: -outside, borderRightWidth: WIDTH },
  ];
  return (
    <>
      <Corner style={[top, left, { borderTopLeftRadius: radius }]} />
      <Corner style={[top, right, { borderTopRightRadius: radius }]} />
      <Corner style={[bottom, left, { borderBottomLeftRadius: radius }]} />
      <Corner style={[bottom, right, { borderBottomRightRadius: radius }]} />
    </>
  );
}

const styles = StyleSheet.create({
  corner: { position: 'absolute', width: 34, height: 34, borderColor: WHITE },
});
