import Svg, { Path } from 'react-native-svg';

import { type HeatLevel } from '../figures/days';

export type HeatWeek = ({ level: HeatLevel } | null)[];

interface HeatCellsProps {
  /** Each a column of seven days; null leaves its place empty. */
  weeks: HeatWeek[];
  width: number;
  height: number;
  gap: number;
  radius: number;
  colorOf: (level: HeatLevel) => string;
}

const LEVELS: HeatLevel[] = [0, 1, 2, 3];

/** All days of a colour are one shape: a year of them is drawn in a moment. */
export function HeatCells({ weeks, width, height, gap, radius: r, colorOf }: HeatCellsProps) {
  const corner = (x: number, y: number) => `a${r} ${r} 0 0 1 ${x * r} ${y * r}`;
  const [w, h] = [width - 2 * r, height - 2 * r];
  const cell = `h${w}${corner(1, 1)}v${h}${corner(-1, 1)}h${-w}${corner(-1, -1)}v${-h}${corner(1, -1)}z`;
  const shapes = LEVELS.map((level) =>
    weeks
      .flatMap((week, x) =>
        week.map((day, y) =>
          day?.level === level ? `M${x * (width + gap) + r} ${y * (height + gap)}${cell}` : '',
        ),
      )
      .join(''),
  );
  return (
    <Svg
      aria-hidden
      width={Math.max(0, weeks.length * (width + gap) - gap)}
      height={7 * (height + gap) - gap}
    >
      {LEVELS.map(
        (level) => !!shapes[level] && <Path key={level} d={shapes[level]} fill={colorOf(level)} />,
      )}
    </Svg>
  );
}
