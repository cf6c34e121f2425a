import Svg, { Path } from 'react-native-svg';

const RINGS = [
  { radius: 300, opacity: 0.03 },
  { radius: 232, opacity: 0.04 },
  { radius: 166, opacity: 0.055 },
];
const SQUARE = 700;
const CORNER_CUT = 18;

const to = (x: number, y: number) => `${x.toFixed(2)} ${y.toFixed(2)}`;

/** A hexagon that stands on a corner, each corner rounded off. */
function roundedHexagon(centre: number, radius: number, cut: number): string {
  const corners = Array.from({ length: 6 }, (_, at) => {
    const angle = (at * 60 - 90) * (Math.PI / 180);
    return { x: centre + radius * Math.cos(angle), y: centre + radius * Math.sin(angle) };
  });
  const share = cut / radius;
  const outline = corners.map((corner, at) => {
    const towards = ({ x, y }: typeof corner) =>
      to(corner.x + (x - corner.x) * share, corner.y + (y - corner.y) * share);
    const before = towards(corners[(at + 5) % 6]);
    const after = towards(corners[(at + 1) % 6]);
    return `${at ? 'L' : 'M'}${before}Q${to(corner.x, corner.y)} ${after}`;
  });
  return `${outline.join('')}Z`;
}

interface ShareHexBackdropProps {
  color: string;
  /** The card's width, divided by the width for which cards are designed. */
  k: number;
  /** The middle of the hexagons, measured in the block around them, which cuts them off. */
  cx: number;
  cy: number;
}

/** Three hexagons, one in the other, that a card's picture stands on. */
export function ShareHexBackdrop({ color, k, cx, cy }: ShareHexBackdropProps) {
  const size = Math.round(SQUARE * k);
  return (
    <Svg
      width={size}
      height={size}
      style={{
        position: 'absolute',
        left: cx - size / 2,
        top: cy - size / 2,
        pointerEvents: 'none',
      }}
    >
      {RINGS.map(({ radius, opacity }) => (
        <Path
          key={radius}
          d={roundedHexagon(size / 2, radius * k, CORNER_CUT * k)}
          fill={color}
          fillOpacity={opacity}
        />
      ))}
    </Svg>
  );
}
