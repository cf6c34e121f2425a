/*
 * Turns touches on the photo into calls on the `MarkBoard`, and places the button that deletes the
 * selected mark. A gesture runs as start, any number of moves, then end, or cancel if the system
 * takes it away. Nothing is drawn here: the marks live on the board, and the canvas is a
 * transparent layer.
 */
import { useState } from 'react';
import {
  type GestureResponderEvent,
  PanResponder,
  Pressable,
  StyleSheet,
  View,
} from 'react-native';

import { LIGHT, WHITE } from '@/constants/palette';
import { clamp } from '@/lib/clamp';
import { useLatest } from '@/lib/use-latest';
import { heldTouch, ownTouches, touchesOnly } from '@/platform/browser-styles';
import { IconClose } from '@/ui/icons';
import { useStrings } from '@/ui/use-strings';

import { type Size } from '../photo/photo-box';
import { type MarkBoard, type MarkTool, type PhotoMark, type Point } from './marks';

/**
 * The limits of 30 in `DeleteBadge` are this size plus a margin of 4.
 */
const BADGE = 26;

/** The chosen tool and colour, which the editor keeps from one photo to the next. */
export interface Pen {
  tool: MarkTool;
  color: string;
}

interface MarkCanvasProps {
  board: MarkBoard;
  pen: Pen;
  onText: (at: Point) => void;
}

/** Lets the user draw marks on the photo, and move them. */
export function MarkCanvas({ board, pen, onText }: MarkCanvasProps) {
  // The responder is made once, so it reads the pen and `onText` through this ref; otherwise it
  // would keep those of the first render. `board` is captured directly and must stay the same
  // while the canvas is mounted.
  const latest = useLatest({ pen, onText });
  const [responder] = useState(() => {
    let from: Point = { x: 0, y: 0 };
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      // Refuses to give the touch away, so that a parent's swipe can't take over in the middle of
      // a stroke.
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) {
        from = { x, y };
        const { tool, color } = latest.current.pen;
        board.start(from, tool, color);
      },
      onPanResponderMove: (_, { dx, dy }) => board.move(dx, dy),
      onPanResponderRelease(_, { dx, dy }) {
        // Text is asked for only if the gesture held no mark. The point is start plus distance:
        // from (40, 50), moved by (3, -2), it is (43, 48).
        const held = board.end();
        if (held || latest.current.pen.tool !== 'text') return;
        latest.current.onText({ x: from.x + dx, y: from.y + dy });
      },
      onPanResponderTerminate: board.cancel,
    });
  });
  return (
    <View
      {...touchesOnly}
      style={[StyleSheet.absoluteFill, heldTouch, ownTouches]}
      {...responder.panHandlers}
    />
  );
}

interface DeleteBadgeProps {
  mark: PhotoMark;
  photo: Size;
  onPress: () => void;
}

/** The button that deletes a mark: at its upper right, but never beyond the photo's edges. */
export function DeleteBadge({ mark: { type, x1, y1, x2, y2 }, photo, onPress }: DeleteBadgeProps) {
  const t = useStrings().shelfSpots;
  // A text mark is placed by its first point alone; for the others the two points may come in any
  // order, hence max and min.
  const x = type === 'text' ? x1 + 60 : Math.max(x1, x2);
  const y = type === 'text' ? y1 - 14 : Math.min(y1, y2);
  // On a photo 300 wide, a mark ending at 298 would put the badge at 288; it is held at 270 and
  // ends at 296, inside the edge.
  const left = clamp(x - 10, 4, photo.w - 30);
  const top = clamp(y - 16, 4, photo.h - 30);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.remove}
      hitSlop={8}
      onPress={onPress}
      style={[s.badge, { left, top }]}
    >
      <IconClose size={13} strokeWidth={2.6} color={WHITE} />
    </Pressable>
  );
}

const s = StyleSheet.create({
  badge: {
    position: 'absolute',
    width: BADGE,
    height: BADGE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BADGE / 2,
    backgroundColor: LIGHT.danger,
  },
});
