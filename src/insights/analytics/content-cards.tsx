/*
 * Builds the cards about what has been read from figures worked out beforehand. `contentCards`
 * calls a card's function only if its figures exist, so those functions needn't check for that
 * themselves. Being at school changes two things together: the order of skills and genres, and the
 * subtitle of the skills card. `loggedCard` also serves the comparison, which passes null as the
 * child. The keys are fixed, so a list can hold each card only once.
 */
import { type ReactElement } from 'react';
import { View } from 'react-native';

import { isSchoolAge } from '@/api/current-child';
import { type Child } from '@/store/children';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { type Palette } from '@/ui/theme';

import {
  type AbilityFigures,
  type GenreFigures,
  type MixFigures,
  type RereadFigures,
  type UsageFigures,
} from '../figures/content';
import { GATE } from '../figures/limits';
import { type InsightsReport } from '../figures/report';
import { BarRow, StackBar } from '../kit/bars';
import { pct } from '../kit/colors';
import { CoverStrip } from '../kit/covers';
import { BigFigure, CardDivider, CardNote, StatCard } from '../kit/stat-card';
import { GapPicks } from './gap-picks';
import { langBar } from './lang-bar';
import { type SectionStyles } from './section-styles';

type OpenBook = (bookId: string) => void;

/**
 * What a child reads. For a child at school, the six skills say little, so the genres come first.
 */
export function contentCards(
  c: Palette,
  s: SectionStyles,
  { content }: InsightsReport,
  t: UiStrings,
  child: Child | null,
  onOpenBook: OpenBook,
  onAbilitiesHelp: () => void,
): ReactElement[] {
  const { abilities, genres, mix, reread, usage } = content;
  const atSchool = isSchoolAge(child?.birthday);
  // Skills and genres are each kept as a list of one card or none. That way they can be spread in
  // either order, and a missing card leaves no empty place in the result.
  const skills = abilities
    ? [abilitiesCard(s, abilities, t, onOpenBook, onAbilitiesHelp, atSchool)]
    : [];
  const kinds = genres ? [genresCard(s, genres, t)] : [];
  return [
    ...(atSchool ? [...kinds, ...skills] : [...skills, ...kinds]),
    ...(mix ? [mixedCard(c, mix, t)] : []),
    ...(reread ? [favouritesCard(reread, t, onOpenBook)] : []),
    ...(usage ? [loggedCard(c, usage, t, child)] : []),
  ];
}

/**
 * Nothing is sorted here: the first row is printed strong, so `rows` must come with the leading
 * skill first. The bar is drawn from `fill`, but the percentage beside it comes from `share`. The
 * row whose key equals that of `gap` is marked as an alert; without a gap, no row is.
 */
export function abilitiesCard(
  s: SectionStyles,
  { rows, basisLogs, unratedLogs, naLogs, gap }: AbilityFigures,
  t: UiStrings,
  onOpenBook: OpenBook,
  onHelp: () => void,
  atSchool = false,
) {
  const { analytics } = t;
  // `GapPicks` has the gap's ability as its key. When another ability becomes the gap, React
  // mounts it afresh and its paging starts again at the first books; without the key, the old page
  // would carry over.
  return (
    <StatCard
      key="abilities"
      title={analytics.abilities}
      onHelp={onHelp}
      sub={atSchool ? analytics.abilitiesSchoolAgeSub : null}
      right={analytics.abilitiesBasis(basisLogs)}
    >
      <View style={s.rows}>
        {rows.map(({ key, share, fill, level }, at) => (
          <BarRow
            key={key}
            label={t.abilityLabels[key]}
            labelWidth={62}
            fill={fill}
            level={level}
            value={`${pct(share)}%`}
            strong={at === 0}
            alert={key === gap?.key}
          />
        ))}
      </View>
      {gap && (
        <View style={s.gapBox}>
          <GapPicks key={gap.key} s={s} gap={gap} t={t} onOpenBook={onOpenBook} />
        </View>
      )}
      {unratedLogs > 0 && <Text style={s.footText}>{analytics.abilitiesUnrated(unratedLogs)}</Text>}
      {naLogs > 0 && <Text style={s.footText}>{analytics.abilitiesNa(naLogs)}</Text>}
    </StatCard>
  );
}

/**
 * As with the skills, the first row is printed strong, so the rows must arrive with the leading
 * genre first. No row is marked as an alert here.
 */
export function genresCard(s: SectionStyles, genres: GenreFigures, t: UiStrings) {
  const { rows, basisLogs, uncoveredLogs } = genres;
  const { analytics } = t;
  return (
    <StatCard key="genres" title={analytics.genres} right={analytics.genresBasis(basisLogs)}>
      <View style={s.rows}>
        {rows.map(({ key, share, fill, level }, at) => (
          <BarRow
            key={key}
            label={t.genresShort[key]}
            labelWidth={72}
            fill={fill}
            level={level}
            value={`${pct(share)}%`}
            strong={at === 0}
          />
        ))}
      </View>
      {uncoveredLogs > 0 && (
        <Text style={s.footText}>{analytics.genresUncovered(uncoveredLogs)}</Text>
      )}
    </StatCard>
  );
}

/**
 * Either half can be missing. The divider needs both, so a half that stands alone has no line
 * beside it. The language bar gets its own label because the card's title covers both bars.
 */
function mixedCard(c: Palette, { lang, fresh }: MixFigures, t: UiStrings) {
  return (
    <StatCard key="mix" title={t.analytics.mix}>
      {lang && langBar(c, lang, t, t.analytics.mixLang)}
      {lang && fresh && <CardDivider />}
      {fresh && freshBar(c, fresh, t)}
    </StatCard>
  );
}

function freshBar(
  c: Palette,
  { fresh, reread }: NonNullable<MixFigures['fresh']>,
  { analytics }: UiStrings,
) {
  const total = fresh + reread;
  // Shares are added only from `GATE.pctMinSamples` readings on; below that, the legend shows just
  // the text with the count. With 3 fresh readings and 1 repeated, the total is 4, and if that is
  // enough, `pct` gets 0.75 and 0.25. Both legend entries depend on the same total, so they show a
  // share together or not at all.
  const withShare = (text: string, count: number) =>
    total >= GATE.pctMinSamples ? `${text} · ${pct(count / total)}%` : text;
  return (
    <StackBar
      label={analytics.mixFresh}
      segments={[
        { value: fresh, color: c.accent },
        { value: reread, color: c.track },
      ]}
      legend={[
        withShare(analytics.freshN(fresh), fresh),
        withShare(analytics.rereadN(reread), reread),
      ]}
    />
  );
}

/**
 * The caption is given just a position and looks up the count in `top`, so the strip has to get
 * that same list in the same order.
 */
const favouritesCard = ({ top }: RereadFigures, { analytics }: UiStrings, onOpenBook: OpenBook) => (
  <StatCard key="reread" title={analytics.topReread}>
    <CoverStrip
      books={top}
      width={48}
      caption={(at) => analytics.timesN(top[at].count)}
      onPress={onOpenBook}
    />
  </StatCard>
);

/**
 * How many of the books at home have been read. In a comparison, the readings of all its children
 * count.
 */
export function loggedCard(
  c: Palette,
  { total, read, unread, unreadFit }: UsageFigures,
  { analytics }: UiStrings,
  child: Child | null,
  sub: string | null = null,
) {
  // The big figure divides by `total`, which must be above 0, while the bar is drawn from `read`
  // and `unread`; the two agree only if these add up to `total`. `!!` matters in the last
  // condition: a plain 0 would be rendered as a child of the card, and React Native doesn't accept
  // bare text outside a text element.
  return (
    <StatCard
      key="usage"
      title={analytics.usage}
      sub={sub}
      right={<BigFigure value={pct(read / total)} unit="%" />}
    >
      <StackBar
        segments={[
          { value: read, color: c.accent },
          { value: unread, color: c.track },
        ]}
        legend={[analytics.usageRead(read), analytics.usageUnread(unread)]}
      />
      {child && !!unreadFit && <CardNote text={analytics.usageFit(unreadFit, child.name)} />}
    </StatCard>
  );
}
