/*
 * Lets a photo be moved and zoomed under a fixed frame of a cover's shape. The hook turns finger
 * positions into a view, limits it so that the photo still covers the frame, and writes it both to
 * a ref for its own reckoning and to a shared value. The component reads the shared value in an
 * animated style. Views are measured in frame widths, so only the finger input and the final shift
 * deal in screen points.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';

import { whiteA } from '@/ui/theme';

import {
  FRAME,
  FRAME_START,
  frameScale,
  type FrameView,
  heldView,
  type Hold,
  holdOf,
  keepCovered,
} from './crop-frame';
import { CropPhoto } from './crop-photo';
import { type Point, type Size } from './crop-quad';

/**
 * How the photo lies under the frame, and how fingers move it. Fingers are seen from the frame's
 * centre.
 */
export function useFramed(photo: Size, frame: Size | null) {
  const view = useRef(FRAME_START);
  // A shared value moves the photo, so that React doesn't draw the layer again.
  const drawn = useSharedValue(FRAME_START);
  // The fingers and the view from which the current movement is reckoned. It is replaced only when
  // the number of fingers changes or a touch ends.
  const held = useRef<Hold>(null);
  const put = (next: FrameView) => {
    view.current = next;
    drawn.set(next);
  };
  // Also serves as `begin`: with no hold left, the first move only records where the fingers are,
  // and the photo moves from the second on.
  const end = () => void (held.current = null);
  return {
    drawn,
    seen: () => view.current,
    put,
    begin: end,
    move(fingers: Point[]) {
      if (!frame) return;
      // Both axes are divided by the width, because FRAME is 1 wide. In a frame 288 points wide,
      // 72 points become 0.25 in either direction.
      const onFrame = fingers.map(({ x, y }) => ({ x: x / frame.width, y: y / frame.width }));
      // Carries the latest view, so that when a second finger joins, zooming starts from where the
      // photo lies at that moment.
      const hold = holdOf(onFrame, view.current);
      if (!hold) return;
      // A finger that comes or goes must not make the photo jump.
      if (held.current?.touches !== hold.touches) held.current = hold;
      else put(keepCovered(heldView(held.current, hold), photo, FRAME));
    },
    end,
  };
}

interface ShelfCropProps {
  uri: string;
  photo: Size;
  frame: Size;
  view: SharedValue<FrameView>;
}

/** A frame of a cover's shape, over a photo that moves under it. */
export function ShelfCrop({ uri, photo, frame, view }: ShelfCropProps) {
  // The size at zoom 1, where the photo just covers the frame: 1000 by 1000 pixels in a frame of
  // 288 by 400 give 400 by 400 points.
  const scale = frameScale(photo, frame);
  const width = photo.width * scale;
  const height = photo.height * scale;
  const moved = useAnimatedStyle(() => {
    const { zoom, x, y } = view.get();
    // Undoes the division by the width in `move`, for y as well. The shift stands before the scale
    // in the transform, so zooming doesn't multiply it.
    const [right, down] = [x * frame.width, y * frame.width];
    return { transform: [{ translateX: right }, { translateY: down }, { scale: zoom }] };
  });
  // Placed twice, dimmed behind the frame and clear within it. Both are centred on the same point
  // and share one animated style, so they stay aligned.
  const picture = (
    <Animated.View style={[{ width, height }, moved]}>
      <CropPhoto uri={uri} style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
  // One path with two upright and two level lines, which stay with the frame while the photo
  // moves.
  const thirds = [1 / 3, 2 / 3]
    .map(
      (part) => `M${frame.width * part} 0v${frame.height}M0 ${frame.height * part}h${frame.width}`,
    )
    .join('');
  return (
    <View style={styles.all}>
      <View style={[styles.centred, styles.outside]}>{picture}</View>
      <View style={[frame, styles.frame]}>
        <View style={styles.centred}>{picture}</View>
        <Svg width={frame.width} height={frame.height}>
          <Path d={thirds} stroke={whiteA(0.28)} strokeWidth={1} />
        </Svg>
        <View style={styles.border} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  all: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  centred: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  outside: { opacity: 0.28 },
  frame: { overflow: 'hidden', borderRadius: 14 },
  border: {
    ...StyleSheet.absoluteFill,
    borderRadius: 14,
    borderWidth: 2,
    borderColor: whiteA(0.92),
  },
});
