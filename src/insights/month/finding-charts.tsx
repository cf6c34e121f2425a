/*
 * Draws the picture for each kind of finding out of plain views. FindingChart picks the chart by
 * the finding's kind, and some charts share their bars: Bar for a single value, TwoBars for a pair
 * stacked in one bar. Most lengths are relative to the longest value in the same chart, so bars
 * can be compared within a chart but not between two. The longest value has a lower limit above
 * zero, which keeps a chart of zeros from dividing by zero.
 */
import { View } from 'react-native';

import { clamp } from '@/lib/clamp';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { sum } from '../figures/days';
import { SLOT_KEYS } from '../figures/limits';
import { pct } from '../kit/colors';
import { rate } from './finding-text';
import { type FindingOf, type MonthFinding } from './findings';

interface ChartProps {
  finding: MonthFinding;
  prevMonth: number;
  childName: string | null;
}

/** Each kind of finding has a small picture of its own. */
export function FindingChart({ finding, prevMonth, childName }: ChartProps) {
  // A new kind of finding needs a case here. Without one the function returns undefined and there
  // is no picture.
  switch (finding.kind) {
    case 'slot':
      return <SlotChart {...finding} />;
    case 'weekend':
      return <WeekendChart {...finding} />;
    case 'duration':
      return <WeeksChart {...finding} />;
    case 'ability':
      return <AbilityChart {...finding} />;
    case 'fresh':
      return <FreshChart {...finding} prevMonth={prevMonth} />;
    case 'english':
      return <EnglishChart {...finding} prevMonth={prevMonth} />;
    case 'genre':
      return <GenreChart of={finding} />;
    case 'age':
      return <AgeChart {...finding} childName={childName} />;
    case 'readers':
      return <ReadersChart {...finding} />;
  }
}

/**
 * Each slot's count serves as its flex, so the parts share the bar in proportion: counts of 6 and
 * 3 take about two thirds and one third. Slots with a count of zero are left out of the bar, where
 * they would only add a gap, but the legend still lists them.
 */
function SlotChart({ counts, top }: FindingOf<'slot'>) {
  const s = useStyles();
  const { analytics } = useStrings();
  return (
    <View style={s.chart}>
      <View style={s.stack}>
        {SLOT_KEYS.filter((key) => counts[key] > 0).map((key) => (
          <View key={key} style={[s.part, { flex: counts[key] }, key === top && s.lit]} />
        ))}
      </View>
      <View style={s.legend}>
        {SLOT_KEYS.map((key) => (
          <Text key={key} style={[s.text, key === top && s.strong]}>
            {`${analytics.slots[key]} ${counts[key]}`}
          </Text>
        ))}
      </View>
    </View>
  );
}

interface BarProps {
  label: string;
  /** 0 to 1. */
  fill: number;
  /**
   * The finished text. It is separate from fill, so limiting the bar's length never changes the
   * number shown.
   */
  value: string;
  lit?: boolean;
  /** Marks an ability that comes short. */
  short?: boolean;
  /** How long the bar was in the month before, shown by a small line; null if that isn't known. */
  tick?: number | null;
}

/**
 * Lengths outside 0 to 1 are cut to that range, so neither the bar nor the small line can leave
 * the track. The line is drawn for a tick of 0 too, hence the check for a number and not for
 * truth.
 */
function Bar({ label, fill, value, lit = false, short = false, tick }: BarProps) {
  const s = useStyles();
  return (
    <View style={s.row}>
      <Text numberOfLines={1} style={[s.text, s.label]}>
        {label}
      </Text>
      <View style={s.track}>
        <View
          style={[s.bar, lit && s.lit, short && s.short, { width: `${clamp(fill, 0, 1) * 100}%` }]}
        />
        {typeof tick === 'number' && (
          <View style={[s.tick, { left: `${clamp(tick, 0, 1) * 100}%` }]} />
        )}
      </View>
      <Text style={[s.text, s.value, (lit || short) && s.strong]}>{value}</Text>
    </View>
  );
}

function WeekendChart({ weekday, weekend, weekendMore }: FindingOf<'weekend'>) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  // Days of 0.6 and 1.2 fill half the track and all of it. If both are 0, the lower limit of 0.1
  // makes the bars empty.
  const longest = Math.max(0.1, weekday, weekend);
  return (
    <View style={s.chart}>
      <Bar
        label={t.weekday}
        fill={weekday / longest}
        value={t.perDay(rate(weekday))}
        lit={!weekendMore}
      />
      <Bar
        label={t.weekend}
        fill={weekend / longest}
        value={t.perDay(rate(weekend))}
        lit={weekendMore}
      />
    </View>
  );
}

/**
 * The height of the longest week's column.
 */
const TALLEST = 64;

function WeeksChart({ weekly }: FindingOf<'duration'>) {
  const s = useStyles();
  // Weeks without a value count as 0 here, so they can't affect the scale.
  const longest = Math.max(1, ...weekly.map((minutes) => minutes ?? 0));
  // Weeks of 45 and 90 minutes get columns of 32 and 64. A week of 5 beside them would come to
  // under 4, so it is raised to 6 to stay visible. A null week gets a flat strip and no number,
  // which sets it apart from a week of 0 minutes. The last week is lit, but for a null week the
  // strip's colour comes later in the list and wins.
  return (
    <View style={s.weeks}>
      {weekly.map((minutes, week) => (
        <View key={week} style={s.week}>
          {minutes !== null && <Text style={s.text}>{Math.round(minutes)}</Text>}
          <View
            style={[
              s.column,
              week === weekly.length - 1 && s.lit,
              minutes === null
                ? s.noColumn
                : { height: Math.max(6, (minutes / longest) * TALLEST) },
            ]}
          />
          <Text style={s.text}>{`W${week + 1}`}</Text>
        </View>
      ))}
    </View>
  );
}

function AbilityChart({ rows, low }: FindingOf<'ability'>) {
  const s = useStyles();
  const { abilityLabels } = useStrings();
  // Shares of 0.4 and 0.2 fill the whole track and half of it, while the text beside them gives
  // the share itself. The month before is measured on the same scale but doesn't help to set it:
  // an earlier share of 0.5 would give 1.25, and Bar puts its line at the end of the track.
  const longest = Math.max(0.01, ...rows.map(({ share }) => share));
  return (
    <View style={s.chart}>
      {rows.map(({ key, share, prev }) => (
        <Bar
          key={key}
          label={abilityLabels[key]}
          fill={share / longest}
          value={`${pct(share)}%`}
          short={key === low}
          tick={prev === null ? null : prev / longest}
        />
      ))}
    </View>
  );
}

interface TwoBarsProps {
  /**
   * The first value is drawn in the accent colour, the second in the paler one. The legend has to
   * keep the same order.
   */
  rows: { label: string; values: [number, number] }[];
  legend: [string, string];
}

function TwoBars({ rows, legend }: TwoBarsProps) {
  const s = useStyles();
  const c = useColors();
  // The sums set the lengths: months of 6 + 2 and 3 + 1 fill the full width and half of it, each
  // split three to one. A month of zeros gets no width.
  const longest = Math.max(1, ...rows.map(({ values }) => sum(values)));
  return (
    <View style={s.chart}>
      {rows.map(({ label, values }) => (
        <View key={label} style={s.row}>
          <Text numberOfLines={1} style={[s.text, s.label]}>
            {label}
          </Text>
          <View style={s.room}>
            <View style={[s.stack, { width: `${(sum(values) / longest) * 100}%` }]}>
              <View style={[s.part, s.lit, { flex: values[0] }]} />
              <View style={[s.part, { flex: values[1] }]} />
            </View>
          </View>
        </View>
      ))}
      <View style={s.keys}>
        <Text style={[s.text, s.strong]}>
          <Text style={{ color: c.accent }}>■ </Text>
          {legend[0]}
        </Text>
        <Text style={s.text}>
          <Text style={{ color: c.ability1 }}>■ </Text>
          {legend[1]}
        </Text>
      </View>
    </View>
  );
}

function FreshChart({
  fresh,
  reread,
  prev,
  prevMonth,
}: FindingOf<'fresh'> & { prevMonth: number }) {
  // Without a month before there is just one row. The legend's counts belong to this month, also
  // when both rows are shown.
  const { monthReport: t } = useStrings();
  return (
    <TwoBars
      rows={[
        { label: t.thisMonth, values: [fresh, reread] },
        ...(prev
          ? [{ label: t.monthN(prevMonth), values: [prev.fresh, prev.reread] as [number, number] }]
          : []),
      ]}
      legend={[t.freshN(fresh), t.rereadN(reread)]}
    />
  );
}

/**
 * Built like the chart of new and repeated books, with zh as the lit part and en as the other.
 */
function EnglishChart({ zh, en, prev, prevMonth }: FindingOf<'english'> & { prevMonth: number }) {
  const { monthReport: t } = useStrings();
  return (
    <TwoBars
      rows={[
        { label: t.thisMonth, values: [zh, en] },
        ...(prev
          ? [{ label: t.monthN(prevMonth), values: [prev.zh, prev.en] as [number, number] }]
          : []),
      ]}
      legend={[t.zhN(zh), t.enN(en)]}
    />
  );
}

/**
 * Takes the finding as a whole. If it were spread, React would take its `key`, the genre, for the
 * key of the component.
 */
function GenreChart({ of: { books, loved, second, restIsThin } }: { of: FindingOf<'genre'> }) {
  const s = useStyles();
  const { monthReport: t, genres } = useStrings();
  // One dot for each book, the first ones lit: 5 books with 3 loved give three lit dots and two
  // plain ones. The dots only count, so a dot's place says nothing about which book it is.
  return (
    <View style={s.chart}>
      <View style={s.dots}>
        {Array.from({ length: books }, (_, at) => (
          <View key={at} style={[s.dot, at < loved && s.lit]} />
        ))}
      </View>
      <Text style={s.text}>
        {second
          ? t.genreSecond(genres[second.key], second.books, second.loved, restIsThin)
          : t.genreRest}
      </Text>
    </View>
  );
}

/**
 * The age in years at the right end of the scale. The numbers under the track are written out
 * separately and have to end with the same age.
 */
const OLDEST = 8;

function AgeChart({
  min,
  max,
  ageMonths,
  childName,
}: FindingOf<'age'> & { childName: string | null }) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  // Turns years into a percentage of the track: 3 gives 37.5, and anything above 8 stays at 100.
  const place = (years: number) => clamp(years / OLDEST, 0, 1) * 100;
  // Stopping at 98 leaves room for the smallest width of 2. Books from 9 to 10 years thus still
  // show as a sliver at the right end, and a range from 3 to 3 gets a width of 2 as well.
  const left = Math.min(98, place(min));
  // An unknown age, or one above 96 months, hides both the marker and the line that explains it.
  // Placing such a child at the end of the track would show a wrong age. At exactly 96 months the
  // marker stands at the right end.
  const showsChild = ageMonths !== null && ageMonths <= OLDEST * 12;
  return (
    <View style={s.chart}>
      <View style={s.ageTrack}>
        <View
          style={[
            s.ages,
            { left: `${left}%`, width: `${clamp(place(max) - left, 2, 100 - left)}%` },
          ]}
        />
        {showsChild && <View style={[s.age, { left: `${place(ageMonths / 12)}%` }]} />}
      </View>
      <View style={s.legend}>
        {[0, 2, 4, 6, 8].map((years) => (
          <Text key={years} style={s.text}>
            {years}
          </Text>
        ))}
      </View>
      {!!childName && showsChild && <Text style={s.text}>{t.ageMarker(childName)}</Text>}
    </View>
  );
}

function ReadersChart({ rows, star }: FindingOf<'readers'>) {
  const s = useStyles();
  const { monthReport: t } = useStrings();
  // Counts of 8 and 2 fill the track and a quarter of it.
  const longest = Math.max(1, ...rows.map(({ count }) => count));
  // The label is both the React key and what star is compared with, so two readers need different
  // labels. Otherwise both would be lit.
  return (
    <View style={s.chart}>
      {rows.map(({ label, count }) => (
        <Bar
          key={label}
          label={label}
          fill={count / longest}
          value={t.timesN(count)}
          lit={label === star}
        />
      ))}
    </View>
  );
}

/**
 * In a list of styles the later one wins, so lit and short have to follow the style whose colour
 * they replace. The tick and the age marker are moved left by half their width, which centres them
 * on their value, and they reach a little above and below the track.
 */
const useStyles = themedStyles((c) => ({
  chart: { gap: 10 },
  text: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  strong: { fontFamily: Font.bold, color: c.ink },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  label: { width: 66 },
  value: { minWidth: 40, textAlign: 'right' },
  track: { flex: 1, height: 8, borderRadius: 4, backgroundColor: c.track },
  bar: { height: 8, borderRadius: 4, backgroundColor: c.ability1 },
  lit: { backgroundColor: c.accent },
  short: { backgroundColor: c.inkMid },
  tick: {
    position: 'absolute',
    top: -3,
    bottom: -3,
    width: 2,
    marginLeft: -1,
    borderRadius: 1,
    backgroundColor: c.inkSoft,
  },
  room: { flex: 1 },
  stack: { flexDirection: 'row', gap: 2, height: 12, borderRadius: 6, overflow: 'hidden' },
  part: { backgroundColor: c.ability1 },
  legend: { flexDirection: 'row', justifyContent: 'space-between' },
  keys: { flexDirection: 'row', gap: 16 },
  weeks: { flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
  week: { flex: 1, alignItems: 'center', gap: 5 },
  column: { alignSelf: 'stretch', borderRadius: 6, backgroundColor: c.ability1 },
  noColumn: { height: 4, borderRadius: 2, backgroundColor: c.track },
  dots: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  dot: { width: 14, height: 14, borderRadius: 7, backgroundColor: c.track },
  ageTrack: { height: 10, borderRadius: 5, backgroundColor: c.track },
  ages: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    borderRadius: 5,
    backgroundColor: c.accent,
  },
  age: {
    position: 'absolute',
    top: -4,
    bottom: -4,
    width: 4,
    marginLeft: -2,
    borderRadius: 2,
    backgroundColor: c.ink,
  },
}));
