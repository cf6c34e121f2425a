/*
 * Draws the foldable part of the age card that tells when other families' children read the book.
 * The chosen gender is the state that links its pieces: `Genders` sets it, and the median, the
 * sample size and the histogram follow it. The reactions don't, as they are worked out from the
 * whole community and the child's age. `Shares`, `Legend` and `Dotted` are the building blocks for
 * both the gender and the reaction bars, while `Histogram` shares its scale with the ruler.
 */
import { type ReactNode, useState } from 'react';
import { type DimensionValue, Pressable, View } from 'react-native';

import { type CommunityStats, type ReaderAges } from '@/api/books';
import { asChosen } from '@/platform/as-chosen';
import { type UiStrings } from '@/strings';
import { IconHelp } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { percent, reactionSplit, sumOf } from './reaction-split';
import { atYear, RULER_YEARS, RulerScale } from './ruler';

/**
 * Besides `all`, these are the keys by which `by_gender` is read.
 */
type Gender = 'all' | 'girl' | 'boy';

interface CommunityAgesProps {
  t: UiStrings;
  lang: string;
  community: CommunityStats;
  /** The child's age. */
  years: number | null;
  onHelp: () => void;
}

/**
 * Expects whole months, since the remainder is printed as it is. In English, 30 months give "2y
 * 6m", 36 give "3 yr" and 7 give "7 mo". The Chinese text has no form for less than a year, so 7
 * months start with 0 years there. An unknown median becomes a dash.
 */
function medianText(months: number | null | undefined, lang: string): string {
  if (months === null || months === undefined) return '—';
  const years = Math.floor(months / 12);
  const rest = months % 12;
  if (lang !== 'en') return rest ? `${years} 岁 ${rest} 个月` : `${years} 岁`;
  if (years === 0) return `${rest} mo`;
  return rest ? `${years}y ${rest}m` : `${years} yr`;
}

/** At what age children really read the book, and how they liked it. */
export function CommunityAges({ t, lang, community, years, onHelp }: CommunityAgesProps) {
  const s = useStyles();
  const c = useColors();
  const { ageReal: says, reaction } = t;
  const [isOpen, setOpen] = useState(false);
  // Kept here and not in `Genders`, because the content is unmounted when folded; this way the
  // choice is still there when the user unfolds it again.
  const [gender, setGender] = useState<Gender>('all');
  const { by_gender: byGender, children } = community;
  // The community object carries the same age fields for all children together, so it serves for
  // `all` and whenever there is no split by gender. Fields may be absent, which is why they are
  // read with `?.` below.
  const ages: Partial<ReaderAges> | undefined =
    gender === 'all' || !byGender ? community : byGender[gender];
  const median = { all: says.medianLine, girl: says.medianGirl, boy: says.medianBoy }[gender];
  const samples = ages?.age_samples ?? 0;
  // For `all` the text counts the children; for one gender it counts the age samples, with 0 if
  // their number is missing.
  const basedOn = {
    all: says.basedOn(children),
    girl: says.basedOnGirls(samples),
    boy: says.basedOnBoys(samples),
  }[gender];
  // Takes `community` and not `ages`, so choosing a gender leaves the reactions as they are.
  // Without a result, the whole block with its bar and legend is left out.
  const liked = reactionSplit(community, years, t);
  return (
    <View style={s.fold}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={s.toggle}
      >
        <Text style={s.toggleText}>{says.toggleTitle}</Text>
        <MIcon name={isOpen ? 'expandLess' : 'expandMore'} size={20} color={c.chevron} />
      </Pressable>
      {isOpen && (
        <View style={s.content}>
          <View>
            <Pressable accessibilityRole="button" hitSlop={6} onPress={onHelp} style={s.line}>
              <Text style={s.text}>
                {`${median} `}
                <Text style={s.strong}>{medianText(ages?.median_age_months, lang)}</Text>
              </Text>
              <IconHelp size={14} color={c.ink3} />
            </Pressable>
            <Text style={s.small}>{basedOn}</Text>
          </View>
          <Genders t={t} community={community} chosen={gender} choose={setGender} />
          {!!ages?.age_histogram?.length && (
            <View>
              <Histogram counts={ages.age_histogram} />
              <RulerScale t={t} />
            </View>
          )}
          {liked && (
            <View style={s.liked}>
              <Text style={s.text}>
                {says.reactionLine(liked.label, percent(liked.counts.loved, liked.total))}
              </Text>
              <Shares
                height={10}
                parts={[
                  [liked.counts.loved, c.accent],
                  [liked.counts.neutral, c.track],
                  [liked.counts.not_interested, c.iconOff],
                ]}
              />
              <Legend>
                <Dotted
                  color={c.accent}
                  text={reaction.loved}
                  of={liked.counts.loved}
                  all={liked.total}
                />
                <Dotted
                  color={c.track}
                  text={reaction.neutral}
                  of={liked.counts.neutral}
                  all={liked.total}
                />
                <Dotted
                  color={c.iconOff}
                  text={reaction.notInterested}
                  of={liked.counts.not_interested}
                  all={liked.total}
                />
              </Legend>
            </View>
          )}
        </View>
      )}
    </View>
  );
}

interface GendersProps {
  t: UiStrings;
  community: CommunityStats;
  chosen: Gender;
  choose: (gender: Gender) => void;
}

/**
 * Shows the bar of genders and, below it, either buttons or a plain legend. Buttons need
 * `by_gender`, since without it there would be no figures to switch to.
 */
function Genders({ t, community, chosen, choose }: GendersProps) {
  const s = useStyles();
  const c = useColors();
  const { ageReal: says } = t;
  const split = community.gender_split;
  // Children of unknown gender alone aren't enough: with 0 girls, 0 boys and 5 unknown nothing is
  // drawn.
  if (!split || split.girl + split.boy === 0) return null;
  const all = sumOf(split);
  // The chip for `all` shows a count, the others a percentage. It has no colour and so no dot,
  // because it doesn't stand for a part of the bar.
  const chips: { gender: Gender; label: string; small: string; color?: string }[] = [
    { gender: 'all', label: says.genderAll, small: String(community.children) },
    {
      gender: 'girl',
      label: says.genderGirl,
      small: `${percent(split.girl, all)}%`,
      color: c.accent,
    },
    { gender: 'boy', label: says.genderBoy, small: `${percent(split.boy, all)}%`, color: c.ink2 },
  ];
  // False if there are none, which React draws as nothing. This share is plain text in both
  // legends, as it can't be chosen.
  const unknown = split.unknown > 0 && says.genderUnknown(percent(split.unknown, all));
  return (
    <View style={s.genders}>
      <Shares
        height={6}
        parts={[
          [split.girl, c.accent],
          [split.boy, c.ink2],
          [split.unknown, c.track],
        ]}
      />
      {community.by_gender ? (
        <Legend>
          {chips.map(({ gender, label, small, color }) => {
            const isChosen = gender === chosen;
            return (
              <Pressable
                key={gender}
                accessibilityRole="button"
                {...asChosen(isChosen)}
                hitSlop={{ top: 6, bottom: 6 }}
                onPress={() => choose(gender)}
                style={[s.chip, isChosen && s.chosen]}
              >
                {color && <View style={[s.dot, { backgroundColor: color }]} />}
                <Text style={[s.chipText, isChosen && s.chosenText]}>
                  {label}
                  <Text style={s.chipSmall}>{` ${small}`}</Text>
                </Text>
              </Pressable>
            );
          })}
          {unknown && <Text style={s.small}>{unknown}</Text>}
        </Legend>
      ) : (
        <Legend>
          <Dotted color={c.accent} text={says.genderGirl} of={split.girl} all={all} />
          <Dotted color={c.ink2} text={says.genderBoy} of={split.boy} all={all} />
          {unknown && <Text style={s.small}>{unknown}</Text>}
        </Legend>
      )}
    </View>
  );
}

/** A bar whose parts are as wide as their counts. */
function Shares({ height, parts }: { height: number; parts: [number, string][] }) {
  // Counts serve directly as flex values, so 6, 3 and 1 fill 60, 30 and 10 percent of the width
  // without any total being computed. The colour is also the React key, so the parts of one bar
  // need different colours.
  return (
    <View style={{ height, flexDirection: 'row', borderRadius: height / 2, overflow: 'hidden' }}>
      {parts.map(
        ([count, color]) =>
          count > 0 && <View key={color} style={{ flex: count, backgroundColor: color }} />,
      )}
    </View>
  );
}

const Legend = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
    {children}
  </View>
);

interface DottedProps {
  color: string;
  text: string;
  of: number;
  all: number;
}

/**
 * A legend entry: `of` is the part and `all` the total from which the percentage is made.
 */
function Dotted({ color, text, of, all }: DottedProps) {
  const s = useStyles();
  return (
    <View style={s.line}>
      <View style={[s.dot, { backgroundColor: color }]} />
      <Text style={s.small}>{`${text} ${percent(of, all)}%`}</Text>
    </View>
  );
}

/**
 * The height of the fullest bar and also of the box around the bars.
 */
const TALLEST = 46;
/**
 * Counts from index 11 on are cut off before the peak is found, so they don't flatten the bars
 * that are shown.
 */
const SHOWN_YEARS = 11;
/**
 * The width of one year in percent of the ruler.
 */
const SLOT = 100 / RULER_YEARS;

/**
 * The index in `counts` is the age in years. Bars are placed with the ruler's own `atYear`, so
 * that they stand over the right years of the scale below.
 */
function Histogram({ counts }: { counts: number[] }) {
  const s = useStyles();
  const c = useColors();
  const shown = counts.slice(0, SHOWN_YEARS);
  // At least 1, which prevents a division by zero when all counts are 0. It also keeps such bars
  // in the track colour, since 0 would otherwise reach 60 percent of a peak of 0.
  const peak = Math.max(1, ...shown);
  // A bar takes 92 percent of its year and starts 4 percent in, which leaves a gap on both sides.
  // With a peak of 20, a count of 20 is 46 high and accented, and 10 is 23 high in the weaker
  // colour. A count of 1 would be 2.3 high and is raised to 5, so that it stands out from an empty
  // year's stub of 3.
  return (
    <View style={s.histogram}>
      {shown.map((count, year) => (
        <View
          key={year}
          style={[
            s.bar,
            {
              left: atYear(year + 0.04),
              width: `${SLOT * 0.92}%` as DimensionValue,
              height: count > 0 ? Math.max(5, (count / peak) * TALLEST) : 3,
              backgroundColor: count >= peak * 0.6 ? c.accent : count > 0 ? c.ability1 : c.track,
            },
          ]}
        />
      ))}
    </View>
  );
}

/**
 * The bars are positioned absolutely and give their box no height, so `histogram` must set one or
 * the scale would slide up beneath them. `chipSmall` sets no colour because it is nested in the
 * chip's text and takes on `chosenText` from there.
 */
const useStyles = themedStyles((c) => ({
  fold: { borderTopWidth: 1, borderTopColor: c.line, marginBottom: -8 },
  toggle: { minHeight: 46, flexDirection: 'row', alignItems: 'center' },
  toggleText: { flex: 1, fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink2 },
  content: { gap: 16, paddingBottom: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  strong: { fontFamily: Font.bold, color: c.ink },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  genders: { gap: 10 },
  chip: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 11,
    borderRadius: Radius.pill,
    backgroundColor: c.chipSoft,
  },
  chosen: { backgroundColor: c.ink },
  chipText: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  chosenText: { color: c.onInk },
  chipSmall: { fontSize: 11, lineHeight: 15 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  histogram: { height: TALLEST, marginBottom: 4 },
  bar: { position: 'absolute', bottom: 0, borderRadius: 2 },
  liked: { gap: 8, paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
}));
