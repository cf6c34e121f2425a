/*
 * Builds a list's picture from its covers. The given area is split into one to four cells, and
 * each becomes an absolutely placed box that cuts off what sticks out. The cover inside is scaled
 * to fill its box and centred there; covers after the fourth are not drawn.
 */
import { View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { COVER_ASPECT, useColors } from '@/ui/theme';

interface Cell {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Where up to four covers stand; the first one stays at the top left. */
function wallCells(count: number, width: number, height: number): Cell[] {
  // With a width of 103 the gap is 3, each half is (103 - 3) / 2 = 50 wide, and the right column
  // starts at 53.
  const gap = width >= 80 ? 3 : 2;
  const half = { width: (width - gap) / 2, height: (height - gap) / 2 };
  const right = half.width + gap;
  const below = half.height + gap;
  // Without covers there is still one cell, which shows the placeholder colour.
  if (count < 2) return [{ left: 0, top: 0, width, height }];
  if (count === 2) return [0, right].map((left) => ({ left, top: 0, width: half.width, height }));
  const corner = { ...half, left: 0, top: 0 };
  if (count === 3) {
    // Cells pair with covers by index: the first two stack on the left, the third fills the right
    // side.
    return [corner, { ...corner, top: below }, { ...corner, left: right, height }];
  }
  return [
    corner,
    { ...corner, left: right },
    { ...corner, top: below },
    { ...corner, left: right, top: below },
  ];
}

interface ListWallProps {
  covers: string[];
  title: string;
  width: number;
  height: number;
  radius?: number;
}

/** A list's face: its first covers side by side. */
export function ListWall({ covers, title, width, height, radius = 10 }: ListWallProps) {
  const c = useColors();
  return (
    <View
      aria-hidden
      style={{ width, height, borderRadius: radius, overflow: 'hidden', backgroundColor: c.track }}
    >
      {wallCells(covers.length, width, height).map((cell, no) => (
        <View
          key={no}
          style={{
            ...cell,
            position: 'absolute',
            overflow: 'hidden',
            backgroundColor: c.coverPlaceholder,
          }}
        >
          {covers[no] && <FillingCover uri={covers[no]} title={title} cell={cell} />}
        </View>
      ))}
    </View>
  );
}

function FillingCover({ uri, title, cell }: { uri: string; title: string; cell: Cell }) {
  // The larger width wins, so the cover leaves no strip bare. At an aspect of 0.75, a cell of 50
  // by 100 gets a cover 75 wide and 100 high, shifted left by 12.5.
  const width = Math.max(cell.width, cell.height * COVER_ASPECT);
  const height = width / COVER_ASPECT;
  return (
    <View style={{ marginLeft: (cell.width - width) / 2, marginTop: (cell.height - height) / 2 }}>
      <CoverThumb uri={uri} title={title} width={width} radius={0} />
    </View>
  );
}
