/*
 * Holds the pieces that a drawn statement is put together from: the small brand mark and the block
 * of totals. Both take their size or number of columns from the caller, so they can fit layouts of
 * different widths. Neither holds state.
 */
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

import { type StatementSnapshot } from '@/api/statements';
import { strings } from '@/strings';
import { fixedLightStyles, Font, LIGHT } from '@/ui/theme';

import { CardText } from '@/ui/share/card-text';
import { BOOK_MARK } from './book-mark';

/** The brand's mark where there is only room for a small one. */
export const BookMark = ({ size }: { size: number }) => (
  <View style={[s.mark, { width: size, height: size, borderRadius: 0.27 * size }]}>
    <Svg width={0.64 * size} height={0.64 * size} viewBox="0 0 24 24">
      <Path
        d={BOOK_MARK}
        fill="none"
        stroke={LIGHT.ink}
        strokeWidth={2.2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  </View>
);

interface StatProps {
  label: string;
  value: number;
  unit: string;
  size?: number;
}

/**
 * The unit is nested in the text of the value, so both share one baseline and wrap as one text.
 */
const Stat = ({ label, value, unit, size = 30 }: StatProps) => (
  <View style={s.stat}>
    <CardText style={s.label}>{label}</CardText>
    <CardText style={[s.value, { fontSize: size }]}>
      {value}
      <CardText style={s.unit}>{` ${unit}`}</CardText>
    </CardText>
  </View>
);

interface StatsProps {
  snapshot: StatementSnapshot;
  lang: string;
  /**
   * Two columns suit the phone card, four a wider page.
   */
  columns?: 2 | 4;
}

export function Stats({ snapshot: { totals }, lang, columns = 4 }: StatsProps) {
  const t = strings(lang).statement.doc;
  const cells = [
    { label: t.books, value: totals.books, unit: t.booksUnit(totals.books) },
    { label: t.times, value: totals.times, unit: t.timesUnit(totals.times) },
    { label: t.minutes, value: totals.minutes, unit: t.minutesUnit },
    { label: t.days, value: totals.days, unit: t.daysUnit(totals.days) },
  ];
  // The bases stay below an even share to leave room for the gaps, and `flexGrow` fills up the
  // rest. In the phone card's 318, two cells of 48% and a gap of 10 take about 315, so a third
  // wraps. At 50% each, even the second would wrap.
  return (
    <View style={[s.stats, { gap: columns === 4 ? 12 : 10 }]}>
      {cells.map((cell) => (
        <View key={cell.label} style={[s.cell, { flexBasis: columns === 4 ? '23%' : '48%' }]}>
          <Stat {...cell} />
        </View>
      ))}
    </View>
  );
}

const s = fixedLightStyles((c) => ({
  mark: { alignItems: 'center', justifyContent: 'center', backgroundColor: c.accent },
  stats: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { flexGrow: 1 },
  stat: {
    gap: 2,
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderRadius: 8,
    backgroundColor: c.ground,
  },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  value: { fontFamily: Font.bold, lineHeight: 34, color: c.ink },
  unit: { fontFamily: Font.medium, fontSize: 13 },
}));
