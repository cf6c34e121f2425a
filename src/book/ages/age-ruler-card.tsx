/*
 * Draws the card that shows a book's age ranges on a ruler, with a mark for the child. The
 * birthday becomes an age in years, from which `markOf` makes the mark. That mark goes to the
 * ruler and decides whether the legend names the child. The age itself goes on to `CommunityAges`,
 * which is added below if the community data is `enough`. The card keeps no state; both help
 * buttons call back to the parent.
 */
import { Pressable, View } from 'react-native';

import { type CommunityStats } from '@/api/books';
import { ageMonths } from '@/api/current-child';
import { type AgeRange } from '@/lib/insight';
import { type Child } from '@/store/children';
import { type UiStrings } from '@/strings';
import { Card } from '@/ui/card';
import { IconHelp } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { CommunityAges } from './community-ages';
import { Lane, markOf, Ruler } from './ruler';

interface AgeRulerCardProps {
  t: UiStrings;
  lang: string;
  listen: AgeRange;
  /**
   * Null leaves a single, unlabelled lane for `listen`; otherwise two thin, labelled lanes are
   * drawn.
   */
  solo: AgeRange | null;
  child: Child | null;
  community: CommunityStats | null;
  /** Explains where the data of other families come from. */
  onHelp: () => void;
  /** Explains how the ranges are found. */
  onRuleHelp: () => void;
}

/**
 * A range from 3 to 6 becomes "3–6".
 */
const rangeText = ({ min, max }: AgeRange) => `${min}–${max}`;

/** For what ages the book is, with the child's age marked on the same ruler. */
export function AgeRulerCard(props: AgeRulerCardProps) {
  const { t, lang, listen, solo, child, community, onHelp, onRuleHelp } = props;
  const s = useStyles();
  const c = useColors();
  const months = ageMonths(child?.birthday);
  // Keeps fractions, so 30 months are 2.5 years. The comparison with null matters: a newborn's 0
  // months must stay an age and not count as unknown.
  const years = months === null ? null : months / 12;
  const mark = markOf(years);
  // The name is passed on only if there is a mark, so the legend doesn't speak of a child who
  // isn't on the ruler. An empty legend takes no room in the card.
  const legend = t.ageRulerLegend(mark === null ? null : (child?.name ?? null), !!solo);
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Pressable accessibilityRole="button" hitSlop={8} onPress={onRuleHelp} style={s.help}>
          <Text accessibilityRole="header" style={s.title}>
            {t.ageCardTitle}
          </Text>
          <IconHelp size={15} color={c.ink3} />
        </Pressable>
        <Text style={s.range}>{t.ageBadgeLine(rangeText(listen), solo && rangeText(solo))}</Text>
      </View>
      <Ruler labelled={!!solo} mark={mark} t={t}>
        {solo ? (
          <>
            <Lane thin label={t.ageLaneListen} range={listen} color={c.accent} />
            <Lane thin label={t.ageLaneSolo} range={solo} color={c.ageSolo} />
          </>
        ) : (
          <Lane range={listen} color={c.accent} />
        )}
      </Ruler>
      {!!legend && <Text style={s.legend}>{legend}</Text>}
      {community?.enough && (
        <CommunityAges t={t} lang={lang} community={community} years={years} onHelp={onHelp} />
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { gap: 10 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12 },
  help: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: 5 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  range: { fontFamily: Font.semibold, fontSize: 12.5, lineHeight: 18, color: c.accentText },
  legend: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
