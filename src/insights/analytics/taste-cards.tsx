/*
 * Builds the cards on what a child likes and who reads with it, leaving out those whose figures
 * are null. Stacked bars get raw counts as their segments, while percents appear only in text.
 * Colours are mostly matched to segments by position, so the order of the parts carries meaning.
 */
import { type ReactElement } from 'react';
import { View } from 'react-native';

import { type Child } from '@/store/children';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { type Palette } from '@/ui/theme';

import { type InsightsReport } from '../figures/report';
import {
  type AgeFigures,
  type ReactionFigures,
  type ReaderFigures,
  type ThemeFigures,
} from '../figures/taste';
import { BarRow, LegendList, StackBar } from '../kit/bars';
import { pct, stackColors } from '../kit/colors';
import { StatCard } from '../kit/stat-card';
import { type SectionStyles } from './section-styles';

/** What a child likes to read, and who reads with it. */
export function tasteCards(
  c: Palette,
  s: SectionStyles,
  { taste }: InsightsReport,
  t: UiStrings,
  child: Child | null,
): ReactElement[] {
  const { reactions, themes, ages, readers } = taste;
  // This order is the order on the page, and each builder supplies the key of its own card.
  return [
    ...(reactions ? [reactionsCard(c, reactions, t)] : []),
    ...(themes ? [themesCard(s, themes, t, child)] : []),
    ...(ages ? [agesCard(c, ages, t)] : []),
    ...(readers ? [readersCard(c, readers, t)] : []),
  ];
}

function reactionsCard(c: Palette, reactions: ReactionFigures, t: UiStrings) {
  const { loved, neutral, notInterested, total, showPct } = reactions;
  // The order has to match that of `stackColors`, which is read by index, and it is also the order
  // of the legend.
  const parts = [
    { label: t.reaction.loved, value: loved },
    { label: t.reaction.neutral, value: neutral },
    { label: t.reaction.notInterested, value: notInterested },
  ];
  // `showPct` changes only the legend and not the bar: 6 of 10 loved reads as 60% with it and as 6
  // without it.
  return (
    <StatCard key="reactions" title={t.analytics.reactions} right={t.analytics.reactionsN(total)}>
      <StackBar
        segments={parts.map(({ value }, at) => ({ value, color: stackColors(c)[at] }))}
        legend={parts.map(
          ({ label, value }) => `${label} ${showPct ? `${pct(value / total)}%` : value}`,
        )}
      />
    </StatCard>
  );
}

function themesCard(s: SectionStyles, themes: ThemeFigures, t: UiStrings, child: Child | null) {
  const { rows, thin } = themes;
  // The level depends on the share alone, with both limits included: 0.85, 0.6 and 0.3 give 3, 2
  // and 1. Emphasis goes to the first row instead, so the rows have to arrive with the leading
  // theme first. The note below appears only when `thin` is above 0.
  return (
    <StatCard key="themes" title={t.analytics.themes(child?.name)}>
      <View style={s.rows}>
        {rows.map(({ key, share }, at) => (
          <BarRow
            key={key}
            label={t.genresShort[key]}
            labelWidth={72}
            fill={share}
            level={share >= 0.8 ? 3 : share >= 0.5 ? 2 : 1}
            value={`${pct(share)}%`}
            strong={at === 0}
          />
        ))}
      </View>
      {thin > 0 && <Text style={s.footText}>{t.analytics.themesThin(thin)}</Text>}
    </StatCard>
  );
}

function agesCard(c: Palette, { early, fit, late }: AgeFigures, { analytics }: UiStrings) {
  // Each part carries its own colour here, since the bar and the separate legend read the same
  // list and have to match.
  const parts = [
    { label: analytics.agesEarly, value: early, color: c.ability3 },
    { label: analytics.agesFit, value: fit, color: c.accent },
    { label: analytics.agesLate, value: late, color: c.ability1 },
  ];
  return (
    <StatCard key="ages" title={analytics.ages}>
      <StackBar segments={parts} />
      <LegendList items={parts} />
    </StatCard>
  );
}

function readersCard(c: Palette, { rows, total }: ReaderFigures, { analytics }: UiStrings) {
  // Taken by position, so there may be at most four rows. The fainter colours come last, which
  // suits the rows at the end.
  const colors = [c.accent, c.ability1, c.track, c.hairline];
  // A row without a label gets the general text for other readers. Percents are taken from `total`
  // and not from the rows on show, so 3 of 12 reads as 25%.
  return (
    <StatCard key="readers" title={analytics.readers}>
      <StackBar
        segments={rows.map(({ count }, at) => ({ value: count, color: colors[at] }))}
        legend={rows.map(
          ({ label, count }) => `${label ?? analytics.readersOther} ${pct(count / total)}%`,
        )}
      />
    </StatCard>
  );
}
