/*
 * Lays out the latest weeks as heat cells that fill a given width, with the longest run and a
 * colour scale below. The colours come from the constants for sharing, not from the palette in
 * use.
 */
import { View } from 'react-native';

import { SHARE_BRAND, SHARE_TONE } from '@/constants/share-colors';
import { type UiStrings } from '@/strings';
import { CardText } from '@/ui/share/card-text';
import { fixedLightStyles, Font } from '@/ui/theme';

import { type CalendarFigures } from '../figures/rhythm';
import { HeatCells } from '../kit/heat-cells';
import { longestLine } from './rhythm-cards';

const MOST_WEEKS = 13;
const GAP = 4;

interface CalendarBlockProps {
  calendar: CalendarFigures;
  /**
   * The full width for cells and gaps together, in the same unit as `GAP`.
   */
  width: number;
  t: UiStrings;
}

/** The latest weeks, across the whole card. */
export function CalendarBlock({ calendar, width, t }: CalendarBlockProps) {
  // A shorter calendar is kept whole, and its cells grow wider to fill the space. 13 weeks have 12
  // gaps, so a width of 308 leaves (308 - 48) / 13 = 20 for each. There must be at least one week,
  // as their number is the divisor.
  const weeks = calendar.weeks.slice(-MOST_WEEKS);
  // Cells and scale read the same `heat` list, so they can't drift apart. Its colours must differ,
  // since each swatch uses its colour as the key.
  return (
    <View style={styles.block}>
      <HeatCells
        weeks={weeks}
        width={(width - GAP * (weeks.length - 1)) / weeks.length}
        height={weeks.length > 8 ? 21 : 24}
        gap={GAP}
        radius={5}
        colorOf={(level) => SHARE_BRAND.heat[level]}
      />
      <View style={styles.foot}>
        <CardText style={[styles.text, styles.longest]}>
          {longestLine(calendar.longest, t)}
        </CardText>
        <CardText style={styles.text}>{t.analytics.less}</CardText>
        {SHARE_BRAND.heat.map((backgroundColor) => (
          <View key={backgroundColor} style={[styles.swatch, { backgroundColor }]} />
        ))}
        <CardText style={styles.text}>{t.analytics.more}</CardText>
      </View>
    </View>
  );
}

const styles = fixedLightStyles(() => ({
  block: { gap: 10 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  longest: { flex: 1 },
  text: {
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 16,
    color: SHARE_TONE.brown.bg,
    opacity: 0.74,
  },
  swatch: { width: 10, height: 10, borderRadius: 3 },
}));
