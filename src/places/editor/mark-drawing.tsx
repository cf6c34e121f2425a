/*
 * Turns a list of marks into a still picture in two layers: boxes and arrows as SVG shapes, then
 * texts as ordinary text views above them. A text therefore covers a stroke that crosses it, even
 * a stroke drawn later. Coordinates are used unscaled, so marks and photo size must be in the same
 * pixels.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';

import { blackA } from '@/constants/palette';
import { Text } from '@/ui/text';
import { Font } from '@/ui/theme';

import { type Size } from '../photo/photo-box';
import { type PhotoMark } from './marks';

/**
 * Length in pixels of each of the two lines that form an arrow's head.
 */
const HEAD = 16;
const HEAD_ANGLE = 0.5;

/** Draws the marks on the photo, as the saved picture will show them. */
export function MarkDrawing({ marks, photo }: { marks: PhotoMark[]; photo: Size }) {
  return (
    <View style={s.fill}>
      <Svg width={photo.w} height={photo.h} style={s.fill}>
        {marks.map((mark) => (
          <Stroke key={mark.id} mark={mark} />
        ))}
      </Svg>
      {marks.map(
        ({ id, type, text, color, x1, y1 }) =>
          type === 'text' && (
            <Text
              key={id}
              numberOfLines={2}
              style={[s.text, { left: x1 - TEXT_WIDTH / 2, top: y1 - 12, color }]}
            >
              {text}
            </Text>
          ),
      )}
    </View>
  );
}

function Stroke({ mark: { type, color, x1, y1, x2, y2 } }: { mark: PhotoMark }) {
  if (type === 'text') return null;
  if (type === 'box') {
    return (
      <Rect
        x={Math.min(x1, x2)}
        y={Math.min(y1, y2)}
        width={Math.abs(x2 - x1)}
        height={Math.abs(y2 - y1)}
        rx={8}
        stroke={color}
        strokeWidth={3.5}
        fill="none"
      />
    );
  }
  // The direction of the arrow in radians. Unlike a division of the two differences, atan2 also
  // copes with a vertical arrow.
  const angle = Math.atan2(y2 - y1, x2 - x1);
  // Steps back from the tip against the arrow's direction, turned a little to one side. For an
  // arrow from (0, 0) to (100, 0), turns of 0.5 and -0.5 give about (86, -7.7) and (86, 7.7).
  const barb = (turn: number) =>
    `${x2 - HEAD * Math.cos(angle + turn)} ${y2 - HEAD * Math.sin(angle + turn)}`;
  return (
    <Path
      d={`M${x1} ${y1}L${x2} ${y2}M${barb(-HEAD_ANGLE)}L${x2} ${y2}L${barb(HEAD_ANGLE)}`}
      stroke={color}
      strokeWidth={4}
      strokeLinecap="round"
      strokeLinejoin="round"
      fill="none"
    />
  );
}

/**
 * Half of this, 60, is also the reach to each side in the hit test for texts, so change both
 * together.
 */
const TEXT_WIDTH = 120;

const s = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  text: {
    position: 'absolute',
    width: TEXT_WIDTH,
    fontFamily: Font.bold,
    fontSize: 17,
    lineHeight: 22,
    textAlign: 'center',
    textShadowColor: blackA(0.5),
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 6,
  },
});
