/*
 * Lets the four corners of a cover be dragged freely over its photo, and draws them. The start of
 * a touch records the finger and what it grabbed; each later move works out the quad anew from
 * that record, and the end of the touch drops it. The quad stays in image units, and is scaled by
 * the shown size only for finding what was touched and for drawing. The drawing components hold no
 * quad themselves but take it, or one corner of it, as props.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Line, Path } from 'react-native-svg';

import { blackA, useColors, WHITE, whiteA } from '@/ui/theme';

import { CropPhoto } from './crop-photo';
import { type CornerQuad, dragQuad, type Grab, grabAt, type Point, type Size } from './crop-quad';

const LOUPE = 92;
const MAGNIFIED = 2.2;
const CROSS = 24;

/** The cover's corners, and how fingers drag them. Fingers are seen from the photo's centre. */
export function useCorners(start: CornerQuad, shown: Size) {
  const [quad, setQuad] = useState(start);
  const [active, setActive] = useState<number | null>(null);
  // A ref, since nothing drawn depends on it. It keeps the touch's starting point together with
  // the quad as it was then, so that moves don't add up rounding or clamping.
  const held = useRef<{ from: Point; grab: Grab | null }>(null);
  return {
    quad,
    active,
    put(corners: CornerQuad) {
      setQuad(corners);
      setActive(null);
    },
    begin([from]: Point[]) {
      if (!from) return;
      // grabAt counts from the photo's top left. On a photo shown at 300 by 400, a finger at
      // (-135, -180) from the centre becomes (15, 20).
      const onPhoto = { x: from.x + shown.width / 2, y: from.y + shown.height / 2 };
      const grab = grabAt(onPhoto, quad, shown);
      held.current = { from, grab };
      // Holding an edge or the whole quad marks no corner, so `active` stays as it was.
      if (grab?.kind === 'corner') setActive(grab.index);
    },
    move([at]: Point[]) {
      // A move without a begun touch, or after a touch that grabbed nothing, changes nothing.
      const { from, grab } = held.current ?? {};
      if (!at || !from || !grab) return;
      const by = { x: (at.x - from.x) / shown.width, y: (at.y - from.y) / shown.height };
      // `by` is the whole way since the touch began, not since the last move, and dragQuad applies
      // it to the quad stored in the grab. The current quad serves only as the fallback when no
      // valid place is found.
      setQuad((now) => dragQuad(grab, by, now, shown));
    },
    end() {
      held.current = null;
      setActive(null);
    },
  };
}

interface FreeCropProps {
  uri: string;
  /** The size in which the photo is shown. */
  shown: Size;
  quad: CornerQuad;
  /** The corner under the finger. */
  active: number | null;
}

const between = (a: Point, b: Point, part: number): Point => ({
  x: a.x + (b.x - a.x) * part,
  y: a.y + (b.y - a.y) * part,
});

/** The photo with four corners to drag, and what lies outside them dimmed. */
export function FreeCrop({ uri, shown, quad, active }: FreeCropProps) {
  const { accent } = useColors();
  const { width, height } = shown;
  const corners = quad.map(({ x, y }) => ({ x: x * width, y: y * height })) as CornerQuad;
  const [topLeft, topRight, bottomRight, bottomLeft] = corners;
  // Used twice: on its own for the white border, and joined to the photo's rectangle, where the
  // even-odd rule leaves the inside of the quad undimmed.
  const outline = `M${corners.map(({ x, y }) => `${x} ${y}`).join('L')}Z`;
  // Each part gives one line from top to bottom and one from left to right. Their ends are
  // measured along the edges, so the grid leans with a skewed quad.
  const guides = [1 / 3, 2 / 3].flatMap((part) => [
    [between(topLeft, topRight, part), between(bottomLeft, bottomRight, part)] as const,
    [between(topLeft, bottomLeft, part), between(topRight, bottomRight, part)] as const,
  ]);
  return (
    <View style={shown}>
      <CropPhoto uri={uri} style={StyleSheet.absoluteFill} />
      <Svg width={width} height={height} style={styles.over}>
        <Path d={`M0 0H${width}V${height}H0Z${outline}`} fill={blackA(0.58)} fillRule="evenodd" />
        {guides.map(([from, to], at) => (
          <Line
            key={at}
            x1={from.x}
            y1={from.y}
            x2={to.x}
            y2={to.y}
            stroke={whiteA(0.28)}
            strokeWidth={1}
          />
        ))}
        <Path d={outline} fill="none" stroke={whiteA(0.92)} strokeWidth={2} />
        {corners.map((corner, at) => {
          // Marks the middle of the edge from this corner to the next; the remainder leads from
          // the last corner back to the first.
          const middle = between(corner, corners[(at + 1) % 4]!, 0.5);
          return <Circle key={at} cx={middle.x} cy={middle.y} r={4.5} fill={WHITE} />;
        })}
        {corners.map(({ x, y }, at) => {
          const color = at === active ? accent : WHITE;
          return (
            <G key={at}>
              <Circle
                cx={x}
                cy={y}
                r={at === active ? 13 : 10.5}
                fill={blackA(0.25)}
                stroke={color}
                strokeWidth={2.5}
              />
              <Circle cx={x} cy={y} r={3.5} fill={color} />
            </G>
          );
        })}
      </Svg>
    </View>
  );
}

/** Magnifies the corner that the finger hides. */
export function Loupe({ uri, shown, corner }: { uri: string; shown: Size; corner: Point }) {
  const { accent } = useColors();
  // The loupe sits at the top left, and moves to the right only when the corner itself is in that
  // region, where the two would overlap.
  const side = corner.x < 0.45 && corner.y < 0.38 ? { right: 16 } : { left: 16 };
  const width = shown.width * MAGNIFIED;
  const height = shown.height * MAGNIFIED;
  // The enlarged photo is shifted so that the corner falls on this point. With a width of 300 and
  // a corner at x = 0.5, the photo is 660 wide and its left is 46 - 330 = -284.
  const middle = LOUPE / 2;
  return (
    <View style={[styles.loupe, side, { borderColor: accent }]}>
      <CropPhoto
        uri={uri}
        style={{
          position: 'absolute',
          left: middle - corner.x * width,
          top: middle - corner.y * height,
          width,
          height,
        }}
      />
      <Svg width={LOUPE} height={LOUPE} style={StyleSheet.absoluteFill}>
        <Path
          d={`M${middle - CROSS / 2} ${middle}h${CROSS}M${middle} ${middle - CROSS / 2}v${CROSS}`}
          stroke={accent}
          strokeWidth={1.5}
        />
        <Circle cx={middle} cy={middle} r={2.5} fill={accent} />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  // The rings around corners at the photo's edge reach beyond the photo.
  over: { position: 'absolute', overflow: 'visible' },
  loupe: {
    position: 'absolute',
    top: 10,
    width: LOUPE,
    height: LOUPE,
    overflow: 'hidden',
    borderRadius: LOUPE / 2,
    boxShadow: '0px 0px 0px 2px rgba(255,255,255,0.9), 0px 6px 18px rgba(0,0,0,0.5)',
    backgroundColor: '#000',
  },
});
