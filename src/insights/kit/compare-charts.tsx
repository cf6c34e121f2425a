/*
 * Draws the comparison of several children: bars per week, a legend, a table, and the chips with
 * which children are chosen. Children are matched by position throughout, so `names`, `weekly`,
 * the values of a table row and the colour index have to share one order; `memberColor` turns that
 * position into the colour. The bars use one `useBarPick` for all rows, so a tip for one child
 * closes that of another. The texts come ready from the caller, and the pick is the only state.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { ChipHeight, Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { barAnchor, barDimmed, barPressProps, BarTip, useBarPick } from './bar-pick';
import { memberColor } from './colors';

/**
 * The least height of a bar with a value, so that a small one still stands out from an empty week,
 * which is 4 high.
 */
const SHORTEST = 6;
/** Only one bar can be picked in all rows together, so each child's bars have keys of their own. */
const KEYS_OF_A_CHILD = 1000;

interface CompareBarsProps {
  /** One list of weeks for each child, oldest first. */
  weekly: number[][];
  names: string[];
  /** Below the oldest week and the latest one. */
  axis: [string, string];
  /**
   * Without it, the bars can't be pressed and are hidden from screen readers.
   */
  tip?: (week: number, value: number) => string;
}

/**
 * Shows the weeks of each child in a row of its own, with the same scale for all.
 */
export function CompareBars({ weekly, names, axis, tip }: CompareBarsProps) {
  const s = useStyles();
  const c = useColors();
  const pick = useBarPick();
  // From three children on, the rows are lower, so that the chart doesn't grow too tall.
  const tallest = names.length > 2 ? 36 : 48;
  // The largest value among all children, so that bars can be compared between rows. The 1 keeps
  // the division below from being by 0 when nobody has read.
  const scale = Math.max(1, ...weekly.flat());
  return (
    <View>
      {weekly.map((weeks, child) => (
        <View key={child} style={[s.child, child > 0 && s.next]}>
          <MemberName name={names[child]} color={memberColor(c, child)} />
          <View style={[s.bars, { height: tallest }]}>
            {weeks.map((value, week) => {
              // Week 3 of the third child is 2 * 1000 + 3 = 2003. Keys stay apart as long as a
              // child has no more than 1000 weeks.
              const key = child * KEYS_OF_A_CHILD + week;
              // Null for an empty week or without `tip`; such a bar is disabled and has no label.
              const text = value > 0 && tip ? tip(week, value) : null;
              // With a scale of 60 and a tallest bar of 48, 30 gives 24, while 2 gives 1.6 and is
              // raised to 6. For 0 the result isn't used, and the bar keeps the flat height of its
              // style.
              const height = Math.max(SHORTEST, (value / scale) * tallest);
              const isPicked = pick.picked === key;
              return (
                <Pressable
                  key={week}
                  accessibilityRole="button"
                  accessibilityLabel={text ? `${names[child]} · ${text}` : undefined}
                  aria-hidden={text === null}
                  disabled={text === null}
                  {...barPressProps(pick, key)}
                  style={[s.week, isPicked && s.raised]}
                >
                  <View
                    style={[
                      s.bar,
                      value > 0 && { height, backgroundColor: memberColor(c, child) },
                      barDimmed(pick, key) && s.dimmed,
                    ]}
                  >
                    {isPicked && text && (
                      <BarTip text={text} anchor={barAnchor(week, weeks.length)} />
                    )}
                  </View>
                </Pressable>
              );
            })}
          </View>
        </View>
      ))}
      <View style={s.axis}>
        {axis.map((text, at) => (
          <Text key={at} style={s.axisText}>
            {text}
          </Text>
        ))}
      </View>
    </View>
  );
}

function MemberName({ name, color }: { name: string; color: string }) {
  const s = useStyles();
  return (
    <View style={s.member}>
      <View style={[s.swatch, { backgroundColor: color }]} />
      <Text numberOfLines={1} style={s.memberName}>
        {name}
      </Text>
    </View>
  );
}

/**
 * Names the colours where a chart has no names of its own. The position in `names` sets the
 * colour, so the order must be that of the chart.
 */
export function MemberLegend({ names }: { names: string[] }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={s.legend}>
      {names.map((name, at) => (
        <MemberName key={at} name={name} color={memberColor(c, at)} />
      ))}
    </View>
  );
}

/** Stands where a child has no figure. */
export const NO_FIGURE = '—';

export interface CompareRow {
  label: string;
  /**
   * One text for each child, in the order of the table's `names`; use `NO_FIGURE` for a gap.
   */
  values: string[];
}

export function CompareTable({ names, rows }: { names: string[]; rows: CompareRow[] }) {
  const s = useStyles();
  const c = useColors();
  // Shared by the empty corner cell and the row labels, so that the columns line up under the
  // names. With three or more children it is narrower, to leave them room.
  const first = { width: names.length > 2 ? 84 : 112 };
  return (
    <Card>
      <View style={[s.row, s.headRow]}>
        <View style={first} />
        {names.map((name, at) => (
          <View key={at} style={s.column}>
            <Text numberOfLines={1} style={s.columnName}>
              {name}
            </Text>
            <View style={[s.columnBar, { backgroundColor: memberColor(c, at) }]} />
          </View>
        ))}
      </View>
      {rows.map(({ label, values }) => (
        <View key={label} style={[s.row, s.ruled]}>
          <Text numberOfLines={2} style={[s.rowLabel, first]}>
            {label}
          </Text>
          {values.map((value, at) => (
            <Text key={at} style={[s.column, s.value, value === NO_FIGURE && s.none]}>
              {value}
            </Text>
          ))}
        </View>
      ))}
    </Card>
  );
}

interface MemberChipProps {
  name: string;
  /** Null while the child isn't picked. */
  colorIndex: number | null;
  onPress: () => void;
  disabled?: boolean;
}

export function MemberChip({ name, colorIndex, onPress, disabled = false }: MemberChipProps) {
  const s = useStyles();
  const c = useColors();
  // Compared with null, because 0 is the index of the first child and would count as not picked in
  // a plain truth test.
  const isPicked = colorIndex !== null;
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(isPicked)}
      hitSlop={4}
      disabled={disabled}
      onPress={onPress}
      style={[s.chip, isPicked && s.chipPicked, disabled && s.chipDisabled]}
    >
      <View
        style={[
          s.dot,
          isPicked && { borderColor: c.onInk, backgroundColor: memberColor(c, colorIndex) },
        ]}
      />
      <Text numberOfLines={1} style={[s.chipName, isPicked && s.chipNamePicked]}>
        {name}
      </Text>
    </Pressable>
  );
}

/**
 * `bar` holds the look of an empty week; a week with a value overrides its height and colour.
 */
const useStyles = themedStyles((c) => ({
  child: { gap: 10 },
  next: { marginTop: 14, paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
  bars: { flexDirection: 'row', gap: 5 },
  week: { flex: 1, justifyContent: 'flex-end' },
  raised: { zIndex: 1 },
  bar: { height: 4, borderRadius: 3, backgroundColor: c.track },
  dimmed: { opacity: 0.4 },
  axis: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 8 },
  axisText: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  member: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  swatch: { width: 9, height: 9, borderRadius: 3 },
  memberName: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 11 },
  headRow: { paddingTop: 0 },
  ruled: { borderTopWidth: 1, borderTopColor: c.line },
  column: { flex: 1, alignItems: 'center', gap: 5 },
  columnName: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  columnBar: { width: 18, height: 3, borderRadius: 2 },
  rowLabel: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink2 },
  value: {
    fontFamily: Font.bold,
    fontSize: 16,
    lineHeight: 22,
    color: c.ink,
    textAlign: 'center',
  },
  none: { color: c.ink3 },
  chip: {
    height: ChipHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingLeft: 10,
    paddingRight: 13,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chipPicked: { backgroundColor: c.ink },
  chipDisabled: { opacity: 0.45 },
  dot: { width: 11, height: 11, borderRadius: 6, borderWidth: 1.5, borderColor: c.dotOff },
  chipName: {
    maxWidth: 120,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.ink2,
  },
  chipNamePicked: { fontFamily: Font.semibold, color: c.onInk },
}));
