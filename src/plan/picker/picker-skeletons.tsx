/*
 * Draws grey placeholders for the picker while it can't show the real thing. `ChipSkeleton` holds
 * the place of the chips and the summary line, `GridSkeleton` that of the cards. Both are hidden
 * from screen readers and borrow sizes from the real components where these export them, so that
 * little moves when the content arrives.
 */
import { View } from 'react-native';

import { CardSkeleton } from '@/ui/card-skeleton';
import { ChipHeight, themedStyles } from '@/ui/theme';

import { GRID_GAP } from '../list-parts/grid-gap';
import { STRIP_CARD } from '../list-parts/list-grid';

const CARD_HEIGHT = 218;
const FILTER_CHIP = 84;
/**
 * One width per placeholder chip, uneven so that the row looks like words of different length.
 */
const CHIPS = [48, 62, 86, 86, 52];

/**
 * Half the height as radius gives fully round ends: a bar 16 high gets 8.
 */
const Bar = ({ width, height }: { width: number | `${number}%`; height: number }) => (
  <CardSkeleton height={height} style={{ width, borderRadius: height / 2 }} />
);

/** Where the chips and the line below them will be. */
export function ChipSkeleton({ withFilter }: { withFilter: boolean }) {
  // `withFilter` adds the wider chip and the divider in front, where the age filter goes. A row
  // too wide for the screen is cut off by `head`.
  const s = useStyles();
  return (
    <View aria-hidden style={s.head}>
      <View style={s.chips}>
        {withFilter && (
          <>
            <Bar width={FILTER_CHIP} height={ChipHeight} />
            <View style={s.divider} />
          </>
        )}
        {CHIPS.map((width, no) => (
          <Bar key={no} width={width} height={ChipHeight} />
        ))}
      </View>
      <Bar width="58%" height={12} />
    </View>
  );
}

/** Where the cards will be. */
export function GridSkeleton() {
  // Two blocks imitate folded strips, with three cards of fixed width that may run past the edge.
  // The last block imitates an open grid, whose two cards share the width.
  const s = useStyles();
  return (
    <View aria-hidden style={s.grid}>
      {[0, 1].map((no) => (
        <View key={no} style={s.block}>
          <View style={s.heading}>
            <Bar width={92} height={16} />
            <Bar width={64} height={13} />
          </View>
          <View style={s.cards}>
            {[0, 1, 2].map((card) => (
              <CardSkeleton key={card} height={CARD_HEIGHT} style={s.stripCard} />
            ))}
          </View>
        </View>
      ))}
      <View style={s.block}>
        <Bar width={120} height={16} />
        <View style={s.cards}>
          <CardSkeleton height={CARD_HEIGHT} style={s.gridCard} />
          <CardSkeleton height={CARD_HEIGHT} style={s.gridCard} />
        </View>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  head: { gap: 14, overflow: 'hidden', paddingVertical: 2 },
  chips: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  divider: { width: 1, height: 18, backgroundColor: c.line },
  grid: { gap: 22, marginTop: 22, overflow: 'hidden' },
  block: { gap: 12 },
  heading: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  cards: { flexDirection: 'row', gap: GRID_GAP },
  stripCard: { width: STRIP_CARD },
  gridCard: { flex: 1 },
}));
