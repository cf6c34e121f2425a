/*
 * Draws the horizontal bars of the insights: a labelled row with one filled track, a bar split
 * into parts, and a list that explains colours. The components hold no state and do no counting
 * beyond checking for an empty bar; figures, colours and finished texts come from the caller.
 * Labels and legend texts double as React keys, so they have to differ within one list.
 */
import { View } from 'react-native';

import { clamp } from '@/lib/clamp';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type HeatLevel, sum } from '../figures/days';
import { levelFill } from './colors';

interface BarRowProps {
  label: string;
  /** 0 to 1. */
  fill: number;
  /**
   * Picks the colour only; the length comes from `fill`, and the two needn't agree.
   */
  level: HeatLevel;
  value: string;
  strong?: boolean;
  /** Marks an ability that comes short. */
  alert?: boolean;
  /**
   * Rows that stand below each other need the same width, or their tracks won't start at the same
   * place.
   */
  labelWidth?: number;
}

export function BarRow({
  label,
  fill,
  level,
  value,
  strong = false,
  alert = false,
  labelWidth = 56,
}: BarRowProps) {
  const s = useStyles();
  const c = useColors();
  // The order matters, as later styles win: a row that is both strong and alert gets the alert
  // colour.
  const marked = [strong && s.strong, alert && s.alert];
  return (
    <View style={s.row}>
      <Text numberOfLines={1} style={[s.label, marked, { width: labelWidth }]}>
        {label}
      </Text>
      <View style={s.track}>
        <View
          style={[
            s.fill,
            { width: `${clamp(fill, 0, 1) * 100}%`, backgroundColor: levelFill(c, level) },
          ]}
        />
      </View>
      <Text style={[s.label, s.value, marked]}>{value}</Text>
    </View>
  );
}

interface StackBarProps {
  label?: string | null;
  /**
   * Values are relative and needn't add up to 1 or 100: 3 and 1 fill three quarters and one
   * quarter.
   */
  segments: { value: number; color: string }[];
  legend?: string[];
}

/** One bar of several parts. */
export function StackBar({ label, segments, legend = [] }: StackBarProps) {
  const s = useStyles();
  // Parts of 0 are dropped, as each would still bring a gap of 2 into the bar.
  const shown = segments.filter(({ value }) => value > 0);
  return (
    <View style={s.stack}>
      {!!label && <Text style={s.label}>{label}</Text>}
      <View style={[s.stackBar, sum(shown.map(({ value }) => value)) === 0 && s.empty]}>
        {shown.map(({ value, color }, at) => (
          <View key={at} style={{ flex: value, backgroundColor: color }} />
        ))}
      </View>
      {legend.length > 0 && (
        <View style={s.legend}>
          {legend.map((text) => (
            <Text key={text} numberOfLines={1} style={s.legendText}>
              {text}
            </Text>
          ))}
        </View>
      )}
    </View>
  );
}

interface LegendListProps {
  items: { color: string; label: string; value: string | number }[];
}

export function LegendList({ items }: LegendListProps) {
  const s = useStyles();
  return (
    <View style={s.list}>
      {items.map(({ color, label, value }) => (
        <View key={label} style={s.item}>
          <View style={[s.swatch, { backgroundColor: color }]} />
          <Text numberOfLines={1} style={s.itemLabel}>
            {label}
          </Text>
          <Text style={s.itemValue}>{value}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * `overflow: 'hidden'` on the track and the stacked bar gives the parts inside them the rounded
 * ends.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  label: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink2 },
  strong: { fontFamily: Font.semibold, color: c.ink },
  alert: { fontFamily: Font.semibold, color: c.accentText },
  value: { width: 36, textAlign: 'right' },
  track: { flex: 1, height: 8, borderRadius: 4, overflow: 'hidden', backgroundColor: c.track },
  fill: { height: 8, borderRadius: 4 },
  stack: { gap: 8 },
  stackBar: { flexDirection: 'row', gap: 2, height: 10, borderRadius: 5, overflow: 'hidden' },
  empty: { backgroundColor: c.track },
  legend: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  legendText: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  list: { gap: 7 },
  item: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  swatch: { width: 9, height: 9, borderRadius: 3 },
  itemLabel: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink2 },
  itemValue: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink },
}));
