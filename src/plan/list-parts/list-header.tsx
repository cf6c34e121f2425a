/*
 * Draws the head of a list's page: a line above the title, the title itself, short facts as chips,
 * and the progress of the child. The kind of the list decides the look: an official one gets white
 * text on the feature colour and may show its description, while other lists get a plain card that
 * may carry a lock and a privacy label. The choice is made once in `ListHeader` and passed on to
 * the bar and legend, so that their colours suit the background.
 */
import { View } from 'react-native';

import { type ListSummary } from '@/store/book-lists';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ListCounts } from './counts';
import { ListLegend, ListProgressBar } from './list-progress';

/** Marks a list of the service. */
export function OfficialTag({ onHero = false }: { onHero?: boolean }) {
  // `heroTag` changes just the two colours and relies on `tag` for shape and font, so it has to
  // come second.
  const s = useStyles();
  return <Text style={[s.tag, onHero && s.heroTag]}>{useStrings().bookLists.officialTag}</Text>;
}

export interface ListFact {
  /**
   * Also serves as the React key, so two facts of one header must not have the same label.
   */
  label: string;
  /**
   * Wins over the hero colours, because its style comes last in the array.
   */
  accent?: boolean;
}

interface ListHeaderProps {
  list: ListSummary;
  /**
   * With a `total` of 0 the bar and legend are left out, so an empty list doesn't show empty
   * progress.
   */
  counts: ListCounts;
  facts: readonly ListFact[];
  eyebrow: string;
  /** Says who can see a family's own list. */
  privateLabel: string | null;
}

export function ListHeader({ list, counts, facts, eyebrow, privateLabel }: ListHeaderProps) {
  const s = useStyles();
  const { ink3 } = useColors();
  // Also decides what is shown: a `privateLabel` is ignored for an official list, and a
  // description is ignored for the others.
  const onHero = list.kind === 'official';
  return (
    <View style={[s.card, onHero ? s.hero : s.plain]}>
      <View style={s.top}>
        <Text numberOfLines={1} style={[s.eyebrow, onHero && s.onHero]}>
          {eyebrow}
        </Text>
        {privateLabel && !onHero && (
          <View style={s.private}>
            <MIcon name="lock" size={13} color={ink3} />
            <Text style={s.privateText}>{privateLabel}</Text>
          </View>
        )}
      </View>
      <Text accessibilityRole="header" style={[s.title, onHero && s.heroTitle]}>
        {list.title}
      </Text>
      {onHero && list.description && (
        <Text style={[s.description, s.onHero]}>{list.description}</Text>
      )}
      {facts.length > 0 && (
        <View style={s.facts}>
          {facts.map(({ label, accent }) => (
            <Text
              key={label}
              numberOfLines={1}
              style={[s.fact, onHero && s.heroFact, accent && s.accentFact]}
            >
              {label}
            </Text>
          ))}
        </View>
      )}
      {counts.total > 0 && (
        <View style={s.progress}>
          <ListProgressBar counts={counts} onHero={onHero} />
          <ListLegend counts={counts} onHero={onHero} />
        </View>
      )}
    </View>
  );
}

/**
 * `description` has no colour of its own and takes it from `onHero`, so using it on a plain card
 * needs a colour as well. The `overflow: 'hidden'` on `tag` and `fact` is there because iOS
 * otherwise doesn't clip the background of a text to its rounded corners.
 */
const useStyles = themedStyles((c, shadows) => ({
  tag: {
    flexShrink: 0,
    alignSelf: 'flex-start',
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.ink,
    fontFamily: Font.semibold,
    fontSize: 10,
    lineHeight: 14,
    color: c.onInk,
  },
  heroTag: { backgroundColor: whiteA(0.16), color: WHITE },
  card: { padding: 18, borderRadius: Radius.cardLg },
  plain: { backgroundColor: c.surface, ...shadows.card },
  hero: { backgroundColor: c.feature, ...shadows.feature },
  top: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  eyebrow: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  onHero: { color: whiteA(0.72) },
  private: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  privateText: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.ink3 },
  title: { marginTop: 6, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  heroTitle: { color: WHITE },
  description: { marginTop: 6, fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20 },
  facts: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 12 },
  fact: {
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.chipSoft,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink2,
  },
  heroFact: { backgroundColor: whiteA(0.14), color: WHITE },
  accentFact: { backgroundColor: c.accent, color: c.onAccent },
  progress: { gap: 8, marginTop: 16 },
}));
