/*
 * Shows a series as a grid of covers in a sheet, where the user ticks the books to add and
 * confirms them together. The ticks are kept by useMarks and the number of tiles by the component,
 * and both start afresh at each opening. Which books can be chosen, and which are, is derived from
 * the items in each rendering, so the sheet keeps up when they change while it is open.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { TickCover } from '@/ui/tick-cover';
import { useStrings } from '@/ui/use-strings';

import { useMarks } from '../use-marks';

const COLUMNS = 3;
const COLUMN_GAP = 12;
const SIDES = 48;
/**
 * Tiles are added in steps of this size, so that a long series doesn't draw all its covers at
 * once. As a multiple of COLUMNS it fills the last row.
 */
const PAGE = 90;

interface SeriesItem {
  id: string;
  title: string;
  cover_url: string | null;
  /** On the shelf, or on its way there. */
  onShelf: boolean;
}

interface SeriesShelfSheetProps {
  visible: boolean;
  items: SeriesItem[];
  /** The rest of the series is still being loaded. */
  loading: boolean;
  onClose: () => void;
  /** The caller closes the sheet. */
  onConfirm: (bookIds: string[]) => void;
}

/** Which books of a series does the family have? */
export function SeriesShelfSheet(props: SeriesShelfSheetProps) {
  const { visible, items, loading, onClose, onConfirm } = props;
  const { seriesShelf: t, setShelf, common } = useStrings();
  const s = useStyles();
  const { accent } = useColors();
  const column = useColumn();
  const [shown, setShown] = useState(PAGE);
  const { marked, toggle, mark, clear } = useMarks();
  // Closing changes only the visible prop, so the state would otherwise last until the next
  // opening, with old ticks in it.
  useOnOpen(visible, () => {
    clear();
    setShown(PAGE);
  });

  const candidates = items.filter(({ onShelf }) => !onShelf).map(({ id }) => id);
  // Starting from the candidates drops a ticked book that has reached the shelf meanwhile, and
  // keeps the order of the series whatever the order of the ticks.
  const chosen = candidates.filter((id) => marked.has(id));
  // True without any candidates as well, but the link that uses it needs at least two.
  const hasAll = chosen.length === candidates.length;
  // Rounded down, as three tiles and two gaps that are wider than the row would wrap the third. A
  // column of 400 gives (400 - 48 - 24) / 3 = 109.3, so 109.
  const width = Math.floor((column.width - SIDES - (COLUMNS - 1) * COLUMN_GAP) / COLUMNS);
  // Falls below zero when the last step overshoots: 200 books with 270 allowed give -70, hence the
  // test for more than 0 below.
  const left = items.length - shown;
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      action={{
        label: chosen.length > 0 ? t.add(chosen.length) : t.pickFirst,
        icon: 'plus',
        disabled: chosen.length === 0,
        // May include books whose tiles aren't drawn yet, since selecting all marks every
        // candidate.
        onPress: () => onConfirm(chosen),
      }}
      dismiss={{ label: common.cancel, icon: 'close', onPress: onClose }}
    >
      <View style={s.head}>
        <SheetTitle style={s.title}>{t.title}</SheetTitle>
        {candidates.length > 1 && (
          <Pressable
            accessibilityRole="button"
            hitSlop={10}
            onPress={() => (hasAll ? clear() : mark(candidates))}
          >
            <Text style={s.link}>{hasAll ? setShelf.selectNone : setShelf.selectAll}</Text>
          </Pressable>
        )}
      </View>
      {items.length > 0 && (
        <Text style={s.sub}>{t.sub(items.length, items.length - candidates.length)}</Text>
      )}
      <View style={s.grid}>
        {items.slice(0, shown).map(({ id, title, cover_url: cover, onShelf }) => (
          <TickCover
            key={id}
            title={title}
            cover={cover}
            width={width}
            isFixed={onShelf}
            isTicked={marked.has(id)}
            remark={onShelf ? setShelf.onShelf : null}
            onPress={() => toggle(id)}
          />
        ))}
      </View>
      {loading && <ActivityIndicator color={accent} style={s.more} />}
      {!loading && left > 0 && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => setShown(shown + PAGE)}
          style={s.more}
        >
          <Text style={s.link}>{t.more(left)}</Text>
        </Pressable>
      )}
    </BottomSheet>
  );
}

/**
 * The gap between columns has to be the one that the width of the tiles is computed with; the gap
 * between rows is free.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1 },
  sub: { marginTop: 4, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.accentText },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: COLUMN_GAP,
    rowGap: 14,
    marginTop: 14,
  },
  more: { alignSelf: 'center', marginTop: 20 },
}));
