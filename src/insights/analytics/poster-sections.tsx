/*
 * Turns report figures into titled lists of labelled shares and draws each list as a block of
 * short bars. The builders return an array that is empty when a figure is missing, so their
 * results can be spread together or passed straight on, and the layout adapts to however many
 * sections come out. Shares travel as fractions of 1 and become percents only when a row is drawn.
 * The cut to `ROWS` also happens at drawing, after the shares are worked out, so the percents on
 * show can add up to less than 100.
 */
import { View } from 'react-native';

import { SHARE_BRAND, SHARE_TONE } from '@/constants/share-colors';
import { type UiStrings } from '@/strings';
import { CardText } from '@/ui/share/card-text';
import { fixedLightStyles, Font } from '@/ui/theme';

import { type LangSlice } from '../figures/content';
import { sum } from '../figures/days';
import { type InsightsReport } from '../figures/report';
import { pct } from '../kit/colors';
import { langSliceLabel } from './lang-bar';

interface Section {
  key: string;
  title: string;
  meta?: string;
  rows: { key: string; label: string; share: number }[];
}

export function languageSection(
  slices: LangSlice[] | null | undefined,
  t: UiStrings,
  meta?: string,
): Section[] {
  // Null gives no section at all, while an empty list would still give a titled one without rows.
  if (!slices) return [];
  // With a total of 0 the divisor becomes 1, so shares come out as 0 and not as NaN. Counts of 3
  // and 1 give 0.75 and 0.25.
  const total = sum(slices.map(({ n }) => n)) || 1;
  const rows = slices.map((slice) => ({
    key: slice.key,
    label: langSliceLabel(slice, t),
    share: slice.n / total,
  }));
  return [{ key: 'lang', title: t.analytics.mixLang, meta, rows }];
}

/** What a child reads, and also with whom if the user wants to show that. */
export function sectionsOf(
  { content, taste }: InsightsReport,
  showReaders: boolean,
  t: UiStrings,
): Section[] {
  const { abilities, genres, mix } = content;
  // Hidden readers are treated just like missing ones, so none of their labels get into the
  // sections.
  const readers = showReaders ? taste.readers : null;
  const skills = abilities?.rows.map(({ key, share }) => ({
    key,
    share,
    label: t.abilityLabels[key],
  }));
  const kinds = genres?.rows.map(({ key, share }) => ({ key, share, label: t.genresShort[key] }));
  // Rows without a label get the same fallback text and the same key, so keys stay distinct only
  // while at most one row lacks a label.
  const companions = readers?.rows.map(({ label, count }) => ({
    key: label ?? '',
    label: label ?? t.analytics.readersOther,
    share: count / readers.total,
  }));
  const { analytics } = t;
  // The order here is the order on the poster. The keys must differ, as `Sections` uses them to
  // tell its blocks apart.
  return [
    ...(skills ? [{ key: 'abilities', title: analytics.abilities, rows: skills }] : []),
    ...(kinds ? [{ key: 'genres', title: analytics.genres, rows: kinds }] : []),
    ...languageSection(mix?.lang, t),
    ...(companions ? [{ key: 'readers', title: analytics.shareReaders, rows: companions }] : []),
  ];
}

/**
 * Lists are cut from the front, so the order of the rows decides which of them stay.
 */
const ROWS = 3;

/**
 * Four sections make two lines of two. Three fit side by side, except in English, where they take
 * two columns and the last one gets a line of its own.
 */
function columnsFor(count: number, uiLang: string): number {
  if (count === 3) return uiLang === 'en' ? 2 : 3;
  return Math.min(2, count);
}

interface SectionsProps {
  sections: Section[];
  width: number;
  uiLang: string;
}

/** Short lists of bars, side by side as far as there is room. */
export function Sections({ sections, width, uiLang }: SectionsProps) {
  // Zero sections would mean zero columns, and the width below would be divided by 0.
  if (sections.length === 0) return null;
  const columns = columnsFor(sections.length, uiLang);
  const gap = columns === 3 ? 14 : 20;
  // Rounded down so that columns and gaps never exceed the width, which would wrap the last
  // column. A width of 292 with two columns gives (292 - 20) / 2 = 136.
  const column = Math.floor((width - gap * (columns - 1)) / columns);
  // True for the last of an odd number of sections in two columns, such as index 2 of 3. It is
  // alone on its line and takes the full width.
  const fillsRow = (at: number) =>
    columns === 2 && sections.length % 2 === 1 && at === sections.length - 1;
  return (
    <View style={[styles.sections, { columnGap: gap }]}>
      {sections.map((section, at) => (
        <View key={section.key} style={[styles.section, { width: fillsRow(at) ? width : column }]}>
          <View style={styles.line}>
            <CardText numberOfLines={1} style={styles.title}>
              {section.title}
            </CardText>
            {!!section.meta && <CardText style={styles.soft}>{section.meta}</CardText>}
          </View>
          <Rows rows={section.rows.slice(0, ROWS)} />
        </View>
      ))}
    </View>
  );
}

/**
 * Bars are scaled to the largest share on show, while the text keeps the true share: 0.4, 0.2 and
 * 0.1 are drawn 100%, 50% and 25% wide.
 */
function Rows({ rows }: Pick<Section, 'rows'>) {
  // The lower bound keeps the division below valid when the shares are all 0 or there are no rows.
  const top = Math.max(0.01, ...rows.map(({ share }) => share));
  // A bar is at least 3% wide, so that a tiny or zero share still leaves a visible stub.
  return rows.map(({ key, label, share }) => (
    <View key={key} style={styles.row}>
      <View style={styles.line}>
        <CardText numberOfLines={1} style={styles.label}>
          {label}
        </CardText>
        <CardText style={styles.soft}>{`${pct(share)}%`}</CardText>
      </View>
      <View style={styles.track}>
        <View style={[styles.fill, { width: `${Math.max(3, pct(share / top))}%` }]} />
      </View>
    </View>
  ));
}

/**
 * The tone's `bg` is the text colour here, because the poster fills its card with the tone's
 * `ink`.
 */
const { bg } = SHARE_TONE.brown;

const styles = fixedLightStyles(() => ({
  sections: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 22 },
  section: { gap: 10 },
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 6 },
  title: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: bg },
  row: { gap: 5 },
  label: { flexShrink: 1, fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: bg },
  soft: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: bg, opacity: 0.74 },
  track: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: SHARE_BRAND.heat[0] },
  fill: { height: 4, borderRadius: 2, backgroundColor: SHARE_BRAND.heat[3] },
}));
