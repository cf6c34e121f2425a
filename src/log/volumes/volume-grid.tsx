/*
 * Lays out a small set of volumes as covers that can be picked. The width of the column decides
 * how many covers stand side by side, and from that follow the width of a cell and the height of
 * the visible part. A set that fits in one row is returned as it is; a larger one scrolls under a
 * fade. The grid keeps no picks itself: a tap goes to `onToggle`, and the new `picks` come back as
 * props.
 */
import { Pressable, ScrollView, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck } from '@/ui/icons';
import { ScrollFade } from '@/ui/scroll-fade';
import { Text } from '@/ui/text';
import { COVER_ASPECT, Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { volumeName, type Volume, type VolumeReads } from './volume-names';

const SIDES = 48;
const LEAST_COLUMNS = 4;
/** In a wide sheet more columns stand side by side, rather than wider covers. */
const WIDEST = 110;
const COLUMN_GAP = 8;
const ROW_GAP = 10;
/** The width of the frame's border and padding, on both sides together. */
const FRAME = 9;
/**
 * The margin of 5 above the name plus its line height of 14. It must change along with the `name`
 * style, or the height of a row is wrong.
 */
const NAME = 19;
/** One row and enough of the next to see that there are more. */
const ROWS_IN_VIEW = 1.45;
/**
 * Height of the fade, and of the empty space after the last row, so that this row can be scrolled
 * clear of it.
 */
const BELOW = 44;

/**
 * The grid and the searchable list take the same props, so the picker can put either in the same
 * place.
 */
export interface VolumeChoicesProps {
  volumes: Volume[];
  reads: VolumeReads;
  /**
   * Ids in the order of picking, since the grid numbers the covers by it.
   */
  picks: string[];
  onToggle: (volumeId: string) => void;
}

export function VolumeGrid({ volumes, reads, picks, onToggle }: VolumeChoicesProps) {
  const c = useColors();
  const s = useStyles();
  // One gap is added because each column is counted with a gap, though the last has none.
  const room = useColumn().width - SIDES + COLUMN_GAP;
  // Rounding up keeps covers within `WIDEST`. A column 600 wide gives a room of 560; 560 / 118 is
  // 4.7, so 5 columns, each 104 wide. At 390 the room is 350, which would give 3, but the least is
  // 4.
  const columns = Math.max(LEAST_COLUMNS, Math.ceil(room / (WIDEST + COLUMN_GAP)));
  // Rounded down, so that fractions never push the last cover onto the next row. A room of 350 in
  // 4 columns gives 87 - 8 = 79.
  const width = Math.floor(room / columns) - COLUMN_GAP;
  const grid = (
    <View style={s.grid}>
      {volumes.map((volume) => (
        <VolumeCell
          key={volume.id}
          volume={volume}
          width={width}
          reads={reads.get(volume.id)?.count ?? 0}
          place={picks.indexOf(volume.id)}
          isOneOfMany={picks.length > 1}
          onPress={() => onToggle(volume.id)}
        />
      ))}
    </View>
  );
  if (volumes.length <= columns) return grid;

  // The frame is taken off before the aspect ratio is applied and added again after it, since only
  // the cover itself keeps that ratio.
  const row = (width - FRAME) / COVER_ASPECT + FRAME + NAME;
  return (
    <View style={{ height: Math.round(ROWS_IN_VIEW * row + ROW_GAP) }}>
      <ScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        {grid}
        <View style={{ height: BELOW }} />
      </ScrollView>
      <ScrollFade height={BELOW} color={c.ground} />
    </View>
  );
}

interface VolumeCellProps {
  volume: Volume;
  width: number;
  reads: number;
  /** The volume's place among the picked ones; below 0 if it isn't picked. */
  place: number;
  isOneOfMany: boolean;
  onPress: () => void;
}

function VolumeCell({ volume, width, reads, place, isOneOfMany, onPress }: VolumeCellProps) {
  const { scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  const name = volumeName(volume, t);
  // The place counts from 0, so the second pick shows 2. A single pick gets a tick instead, as its
  // number would say nothing.
  const isPicked = place >= 0;
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={reads > 0 ? `${name}, ${t.volReads(reads)}` : name}
      aria-checked={isPicked}
      onPress={onPress}
      style={{ width }}
    >
      <View style={[s.frame, isPicked && s.framePicked]}>
        <CoverThumb uri={volume.cover_url} title={name} width={width - FRAME} radius={8} />
        {reads > 0 && (
          <View style={s.reads}>
            <Text style={s.readsText}>{t.volReads(reads)}</Text>
          </View>
        )}
        {isPicked && (
          <View style={s.mark}>
            {isOneOfMany ? (
              <Text style={s.place}>{place + 1}</Text>
            ) : (
              <IconCheck size={12} strokeWidth={3.4} color={c.onAccent} />
            )}
          </View>
        )}
      </View>
      <Text numberOfLines={1} style={[s.name, isPicked && s.namePicked]}>
        {name}
      </Text>
    </Pressable>
  );
}

/**
 * The frame's border is there even when transparent, so picking a volume changes only its colour
 * and nothing moves. Padding and border make up `FRAME`: 2 × (2 + 2.5) = 9.
 */
const useStyles = themedStyles((c) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', columnGap: COLUMN_GAP, rowGap: ROW_GAP },
  frame: { padding: 2, borderWidth: 2.5, borderRadius: 11, borderColor: 'transparent' },
  framePicked: { borderColor: c.accent },
  reads: {
    position: 'absolute',
    // 3.5 from the edges of the cover, plus the frame's padding of 2.
    left: 5.5,
    bottom: 5.5,
    paddingHorizontal: 5,
    paddingVertical: 1,
    borderRadius: 6,
    backgroundColor: 'rgba(36,27,14,0.78)',
  },
  readsText: { fontFamily: Font.semibold, fontSize: 9, lineHeight: 13, color: WHITE },
  mark: {
    position: 'absolute',
    top: 4.5,
    right: 4.5,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: c.accent,
  },
  place: { fontFamily: Font.bold, fontSize: 11, lineHeight: 14, color: c.onAccent },
  name: {
    marginTop: 5,
    fontFamily: Font.regular,
    fontSize: 10,
    lineHeight: 14,
    color: c.ink3,
    textAlign: 'center',
  },
  namePicked: { fontFamily: Font.semibold, color: c.ink },
}));
