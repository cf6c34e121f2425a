/*
 * Draws a fixed picture in SVG: four corner marks, a bookcase with three rows of pale books, and
 * one book in the accent colour. All coordinates are in a box of 240 by 168, which the `viewBox`
 * scales to the wanted width, so they never depend on the screen. The picture is hidden from
 * screen readers and lets touches through.
 */
import { View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';

import { useColors, WHITE } from '@/ui/theme';

/**
 * The drawing's own units; changing them means moving every coordinate below.
 */
const [W, H] = [240, 168];

/**
 * Clockwise from the top left. The pieces can be joined without a separator because each starts
 * with an absolute `M`.
 */
const CORNERS = [
  'M4 26V16A12 12 0 0 1 16 4H26',
  'M214 4H224A12 12 0 0 1 236 16V26',
  'M236 142V152A12 12 0 0 1 224 164H214',
  'M26 164H16A12 12 0 0 1 4 152V142',
].join('');

type StandingBook = [x: number, width: number, height: number, opacity: number];
/**
 * `on` is the y on which a row stands, and a book's top is `on - height`: 65 - 27 = 38 for the
 * first. The gap from 113 to 127 in the first row is left for the accent book, at 115 to 125.
 * Within a row no two books may share an x, since `on` and x form the key.
 */
const STANDING: { on: number; books: StandingBook[] }[] = [
  {
    on: 65,
    books: [
      [58, 8, 27, 0.26],
      [68, 7, 24, 0.2],
      [77, 9, 29, 0.3],
      [88, 7, 25, 0.22],
      [97, 8, 28, 0.27],
      [107, 6, 22, 0.2],
      [127, 8, 26, 0.24],
      [137, 7, 23, 0.2],
      [146, 9, 29, 0.29],
      [157, 7, 25, 0.22],
      [166, 8, 27, 0.26],
      [176, 6, 22, 0.19],
    ],
  },
  {
    on: 101,
    books: [
      [58, 9, 26, 0.25],
      [69, 7, 23, 0.2],
      [78, 8, 28, 0.28],
      [88, 6, 21, 0.19],
      [96, 9, 27, 0.26],
      [107, 7, 24, 0.21],
      [116, 8, 26, 0.24],
      [126, 10, 29, 0.29],
      [138, 7, 22, 0.2],
      [147, 8, 27, 0.26],
      [157, 6, 21, 0.19],
      [165, 9, 25, 0.23],
    ],
  },
  {
    on: 137,
    books: [
      [120, 8, 22, 0.25],
      [130, 7, 19, 0.2],
      [139, 9, 24, 0.27],
      [150, 6, 18, 0.19],
      [158, 8, 21, 0.24],
      [168, 7, 17, 0.2],
    ],
  },
];
/**
 * A pile beside the lowest row: each is 5 high, so the bottom one ends at 132 + 5 = 137, level
 * with that row. The y is also the key and must differ.
 */
const LYING = [
  { x: 58, y: 132, width: 50, opacity: 0.26 },
  { x: 60, y: 126, width: 44, opacity: 0.21 },
  { x: 58, y: 120, width: 47, opacity: 0.24 },
];

/** Shows over the camera what to photograph: a bookcase, with the place of one book. */
export function ShelfGuide({ width = 286 }: { width?: number }) {
  const { accent } = useColors();
  // Keeps the proportions: 286 × 168 / 240 = 200.2, so the default height is 200.
  const height = Math.round((width * H) / W);
  return (
    <View aria-hidden style={{ alignSelf: 'center', pointerEvents: 'none' }}>
      <Svg width={width} height={height} viewBox={`0 0 ${W} ${H}`} fill="none" stroke="none">
        <Path
          d={CORNERS}
          stroke={WHITE}
          strokeWidth={2.2}
          strokeLinecap="round"
          strokeOpacity={0.5}
        />
        <Rect
          x={52}
          y={30}
          width={136}
          height={108}
          rx={5}
          stroke={WHITE}
          strokeWidth={1.5}
          strokeOpacity={0.55}
        />
        <Path d="M52 66H188M52 102H188" stroke={WHITE} strokeWidth={1.5} strokeOpacity={0.38} />
        {STANDING.flatMap(({ on, books }) =>
          books.map(([x, w, h, opacity]) => (
            <Rect
              key={`${on} ${x}`}
              x={x}
              y={on - h}
              width={w}
              height={h}
              rx={1}
              fill={WHITE}
              fillOpacity={opacity}
            />
          )),
        )}
        {LYING.map(({ opacity, ...book }) => (
          <Rect key={book.y} {...book} height={5} rx={1.4} fill={WHITE} fillOpacity={opacity} />
        ))}
        <Rect x={115} y={34} width={10} height={31} rx={1.4} fill={accent} />
      </Svg>
    </View>
  );
}
