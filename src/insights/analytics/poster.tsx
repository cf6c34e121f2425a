/*
 * Draws the insights of one child, or a comparison of several, as a single card with a shared
 * heading, span line and footer. The report of one child arrives ready, but a comparison is
 * computed here, so that its figures and the names shown come from the same list of members. From
 * there on, names, figures and colours of the children are matched by position alone, so that list
 * must not be reordered between the steps. If neither gives figures, a line of text takes their
 * place.
 */
import { View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { SHARE_TONE } from '@/constants/share-colors';
import { otherYear } from '@/lib/day';
import { strings, type UiStrings } from '@/strings';
import { FitText } from '@/ui/fit-text';
import { CardText } from '@/ui/share/card-text';
import { ShareHexBackdrop } from '@/ui/share/hex-backdrop';
import { CARD_DESIGN_WIDTH, SHARE_URL } from '@/ui/share/share-card';
import { ShareFooter } from '@/ui/share/share-footer';
import { type SharePrefs } from '@/ui/share/share-prefs';
import { ShareWho, shownWho, whoToneOf } from '@/ui/share/share-who';
import { DARK, fixedLightStyles, Font, ForcedScheme, hexA } from '@/ui/theme';

import { type CompareInput, type CompareReport, computeCompare } from '../figures/compare';
import { type InsightsWindow } from '../figures/days';
import { type RangeKey } from '../figures/limits';
import { type AnalyticsInput, type InsightsReport } from '../figures/report';
import { memberColor } from '../kit/colors';
import { CompareBars, NO_FIGURE } from '../kit/compare-charts';
import { compareRows, weekAxis } from './compare-cards';
import { CalendarBlock } from './poster-calendar';
import { languageSection, Sections, sectionsOf } from './poster-sections';

const TONE = SHARE_TONE.brown;
/**
 * Used both as the padding of the body and to work out the inner width, which have to agree for
 * the blocks to fit.
 */
const SIDE = 24;

export interface SingleShare {
  input: AnalyticsInput;
  range: RangeKey;
}

export interface CompareShare {
  /**
   * Holds the whole family and not only the picks, since a hidden name is replaced by a rank among
   * all its children.
   */
  input: CompareInput;
  /** The ids of the children to compare. */
  picks: string[];
  range: RangeKey;
}

interface PosterProps {
  uiLang: string;
  prefs: SharePrefs;
  single: SingleShare | null;
  /**
   * Computed by the caller from `single`. Null while `single` is set leads to the text for an
   * empty range.
   */
  report: InsightsReport | null;
  showReaders: boolean;
  compare: CompareShare | null;
  width: number;
}

/** The insights as one tall picture. */
export function Poster(props: PosterProps) {
  const { uiLang, prefs, single, report, showReaders, compare, width } = props;
  const t = strings(uiLang);
  // Scales the backdrop with the card: at the design width the factor is 1 and the centre lies 170
  // from the top.
  const k = width / CARD_DESIGN_WIDTH;
  const inner = width - 2 * SIDE;
  const members = compare ? posterMembers(compare, prefs, uiLang) : [];
  // Only the picked members go in, next to the shelf and the earlier readings of the input. The
  // result is null for fewer than two members or when the range gives no window.
  const comparison =
    compare &&
    computeCompare({ ...compare.input, members: members.map(({ of }) => of) }, compare.range);
  const child = single?.input.child;
  // The text of a comparison already follows the preferences, as `posterMembers` applies them; a
  // single child has them applied by `shownWho`. With no text the whole line is left out.
  const who = compare
    ? { initial: null, photo: null, text: members.map(({ text }) => text).join(' · ') }
    : shownWho(
        uiLang,
        {
          name: child?.name ?? null,
          avatar: child?.avatar_url ?? null,
          age: formatAge(child?.birthday, uiLang),
        },
        prefs,
      );
  const names = members.map(({ name }) => name);
  // The fallback counts only when there is neither a child nor a comparison to show.
  const range = (single ?? compare)?.range ?? 'all';
  return (
    <View style={styles.card}>
      <ShareHexBackdrop color={TONE.bg} k={k} cx={width / 2} cy={Math.round(170 * k)} />
      <View style={styles.body}>
        {!!who.text && <ShareWho {...who} tone={whoToneOf(TONE)} />}
        <View>
          <CardText style={styles.title}>
            {comparison ? t.analytics.compareOption : t.analytics.title}
          </CardText>
          <CardText style={styles.soft}>
            {spanLine(range, (report ?? comparison)?.window ?? null, t)}
          </CardText>
        </View>
        {report && (
          <>
            <Stats report={report} t={t} />
            <CalendarBlock calendar={report.rhythm.calendar} width={inner} t={t} />
            <Sections sections={sectionsOf(report, showReaders, t)} width={inner} uiLang={uiLang} />
          </>
        )}
        {comparison && (
          <>
            <CompareWeekly report={comparison} names={names} t={t} />
            <CompareFigures report={comparison} names={names} t={t} />
            <Sections
              sections={languageSection(comparison.lang, t, t.analytics.familyWide)}
              width={inner}
              uiLang={uiLang}
            />
          </>
        )}
        {!report && !comparison && (
          <CardText style={styles.empty}>{t.analytics.rangeEmpty}</CardText>
        )}
      </View>
      <ShareFooter uiLang={uiLang} url={SHARE_URL} tone={TONE} />
    </View>
  );
}

/**
 * The children to compare. If their names are hidden, they are called by the order of their birth.
 */
function posterMembers({ input, picks }: CompareShare, prefs: SharePrefs, uiLang: string) {
  const { analytics } = strings(uiLang);
  // A tilde sorts after digits, so children without a birthday rank last.
  const born = ({ birthday }: { birthday: string | null }) => birthday || '~';
  // Sorting works on the new array that `map` made, so the members keep their order. Equal
  // birthdays also keep it, as the sort is stable, and so twins still get different ranks.
  const byBirth = input.members
    .map(({ child }) => child)
    .sort((a, b) => (born(a) < born(b) ? -1 : Number(born(a) > born(b))));
  // The result follows the order of the members, not the order in which they were picked.
  return input.members
    .filter(({ child }) => picks.includes(child.id))
    .map((of) => {
      const { child } = of;
      // The rank starts at 0 and counts the unpicked too: if the second and third of three
      // children are compared, they get 1 and 2. `indexOf` finds the child because both lists hold
      // the same objects.
      const name = prefs.name ? child.name : analytics.shareRank(byBirth.indexOf(child));
      const age = prefs.age ? formatAge(child.birthday, uiLang) : null;
      // A hidden or missing age is dropped before joining, so it leaves no stray space.
      return { of, name, text: [name, age].filter(Boolean).join(' ') };
    });
}

function spanLine(range: RangeKey, window: InsightsWindow | null, t: UiStrings): string {
  const label = t.analytics.ranges[range];
  // Without a window there are no days to name, so the label of the range stands alone.
  if (!window) return label;
  const { start, end } = window;
  // Splitting the text avoids `Date`, whose time zone could shift the day. '2024-05-31' gives
  // 2024, 5 and 31, with months counted from 1.
  const [startYear, startMonth, startDay] = start.split('-').map(Number);
  const [endYear, endMonth, endDay] = end.split('-').map(Number);
  // Years are added when the window crosses a new year, or when `otherYear` returns one for its
  // last day.
  const withYears = startYear !== endYear || otherYear(end) !== null;
  const days = t.weekShare.range(
    startMonth,
    startDay,
    endMonth,
    endDay,
    withYears ? [startYear, endYear] : undefined,
  );
  return `${label} · ${days}`;
}

function Stats({ report, t }: { report: InsightsReport; t: UiStrings }) {
  const { calendar, minutes, reads } = report.rhythm;
  const { analytics } = t;
  // With 0 minutes the middle figure is left out, and the other two share the width equally. The
  // labels serve as keys, so they must differ.
  const stats = [
    { value: analytics.shareDays(calendar.daysRead), label: analytics.shareDaysLabel },
    ...(minutes > 0
      ? [{ value: analytics.shareTime(minutes), label: analytics.shareTimeLabel }]
      : []),
    { value: analytics.shareReads(reads), label: analytics.shareReadsLabel },
  ];
  return (
    <View style={styles.stats}>
      {stats.map(({ value, label }, at) => (
        <View key={label} style={[styles.stat, at > 0 && styles.statNext]}>
          <FitText size={22} least={0.8} style={styles.statValue}>
            {value}
          </FitText>
          <CardText numberOfLines={1} style={styles.soft}>
            {label}
          </CardText>
        </View>
      ))}
    </View>
  );
}

interface CompareBlockProps {
  report: CompareReport;
  names: string[];
  t: UiStrings;
}

/**
 * The axis takes its length from the first child, which works because the weekly lists are equally
 * long and a comparison has at least two children. The forced scheme keeps the chart on the dark
 * palette, from which `CompareFigures` also takes the colour bars under the names.
 */
const CompareWeekly = ({ report: { weekly }, names, t }: CompareBlockProps) => (
  <View style={styles.block}>
    <CardText style={styles.blockTitle}>{t.analytics.compareWeekly}</CardText>
    <ForcedScheme value="dark">
      <CompareBars weekly={weekly} names={names} axis={weekAxis(weekly[0].length, t)} />
    </ForcedScheme>
  </View>
);

function CompareFigures({ report, names, t }: CompareBlockProps) {
  // The same width goes to the blank header cell and to the row labels, which keeps names above
  // their values. With three names and an inner width of 292, 80 leaves (292 - 80 - 18) / 3, about
  // 65 for each column, where 104 would leave about 57.
  const first = { width: names.length > 2 ? 80 : 104 };
  return (
    <View>
      <View style={styles.row}>
        <View style={first} />
        {names.map((name, at) => (
          <View key={at} style={styles.column}>
            <CardText numberOfLines={1} style={styles.columnName}>
              {name}
            </CardText>
            <View style={[styles.columnBar, { backgroundColor: memberColor(DARK, at) }]} />
          </View>
        ))}
      </View>
      {compareRows(report, t).map(({ label, values }) => (
        <View key={label} style={[styles.row, styles.ruled]}>
          <CardText numberOfLines={2} style={[styles.soft, first]}>
            {label}
          </CardText>
          {values.map((value, at) => (
            <CardText key={at} style={[styles.value, value === NO_FIGURE && styles.none]}>
              {value}
            </CardText>
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * A faint shade of the text colour, for the lines between figures and between table rows.
 */
const RULE = hexA(TONE.bg, 0.16);

const styles = fixedLightStyles(() => ({
  card: { overflow: 'hidden', backgroundColor: TONE.ink },
  body: { gap: 22, paddingHorizontal: SIDE, paddingTop: 26, paddingBottom: 22 },
  title: { fontFamily: Font.bold, fontSize: 30, lineHeight: 40, color: TONE.bg },
  soft: {
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 18,
    color: TONE.bg,
    opacity: 0.74,
  },
  empty: {
    paddingVertical: 50,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 22,
    color: TONE.bg,
    textAlign: 'center',
  },
  stats: { flexDirection: 'row' },
  stat: { flex: 1, gap: 2 },
  statNext: { paddingLeft: 14, borderLeftWidth: 1, borderLeftColor: RULE },
  statValue: { fontFamily: Font.bold, lineHeight: 28, color: TONE.bg },
  block: { gap: 12 },
  blockTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: TONE.bg },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 9 },
  ruled: { borderTopWidth: 1, borderTopColor: RULE },
  column: { flex: 1, alignItems: 'flex-end', gap: 4 },
  columnName: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: TONE.bg },
  columnBar: { width: 18, height: 3, borderRadius: 2 },
  value: {
    flex: 1,
    fontFamily: Font.bold,
    fontSize: 16,
    lineHeight: 22,
    color: TONE.bg,
    textAlign: 'right',
  },
  none: { opacity: 0.5 },
}));
