/*
 * Shows what a family has contributed as a tappable card with its largest figures and some of its
 * badges, or a card about the first step when there are neither. `statsOf` picks the figures; the
 * badges come from the summary or, failing that, from `badges`. Both cards open the same page. The
 * fallback also consults the service offers, which decide whether it may speak of the next badge.
 */
import { router } from 'expo-router';
import { Pressable, View } from 'react-native';

import { CONTRIB_COUNT_ORDER } from '@/api/contributions';
import { type ContributionsPage, type FamilyBadges } from '@/api/wire/contributions';
import { BadgeImage } from '@/milestones/badge-image';
import {
  contribArtKey,
  nextOf,
  recentContrib,
  withTitles,
} from '@/milestones/contribution-badges/rules';
import { type UiStrings } from '@/strings';
import { useServiceOffers } from '@/sync/service-offers';
import { IconChevronRight } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

type Summary = ContributionsPage['family'];

/**
 * Upper limits for the figures and badge images on the card. The text beside the images still
 * gives the full number of earned badges.
 */
const STATS = 2;
const BADGES = 4;
/** The badge that every family can begin with. */
const FIRST = 'c_first';

/** The two largest figures of what the family has given. */
export function statsOf(summary: Summary | null, t: UiStrings): { n: number; label: string }[] {
  // No summary gives the same result as a summary with nothing but zeros, so the card treats both
  // alike.
  if (!summary) return [];
  const { reach, counts } = summary;
  // A kind that is missing from `counts` becomes 0 here and is dropped by the filter below.
  const all = [
    { n: reach, label: t.settingsPage.contribReachLabel(reach) },
    ...CONTRIB_COUNT_ORDER.map((kind) => ({ n: counts[kind] ?? 0, label: t.contrib.stat[kind] })),
  ];
  // Example: a reach of 12 and counts of 0, 5 and 30 give 30, then 12. The sort is stable, so
  // among equal numbers the reach comes first, then the order of `CONTRIB_COUNT_ORDER`. `filter`
  // returns a new array, which is the one sorted in place.
  return all
    .filter(({ n }) => n > 0)
    .sort((a, b) => b.n - a.n)
    .slice(0, STATS);
}

interface ContributionsCardProps {
  summary: Summary | null;
  badges: FamilyBadges | null;
}

/** What the family has given to the catalogue that all families share. */
export function ContributionsCard({ summary, badges }: ContributionsCardProps) {
  const strings = useStrings();
  const { settingsPage: t } = strings;
  const s = useStyles();
  const c = useColors();
  const stats = statsOf(summary, strings);
  // Badges in the summary take precedence. An empty array is truthy and counts as present, so
  // `badges` is consulted just when the summary or its field is missing.
  const earned = summary?.badges ? withTitles(summary.badges) : badges ? recentContrib(badges) : [];
  const open = () => router.push('/contributions');
  // Either figures or badges are enough for the full card. This return has to stay below the
  // hooks, which must run in the same order on each render.
  if (stats.length === 0 && earned.length === 0) {
    return <FirstStepCard badges={badges} onPress={open} />;
  }
  // The rows for figures and badges appear independently of each other. The line above the badges
  // is drawn only when figures stand over it.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.contribCardTitle}
      onPress={open}
      style={s.card}
    >
      <View style={s.head}>
        <MIcon name="workspacePremium" size={19} color={c.accentText} />
        <Text numberOfLines={1} style={s.title}>
          {t.contribCardTitle}
        </Text>
        <IconChevronRight size={16} color={c.chevron} />
      </View>
      {stats.length > 0 && (
        <View style={s.stats}>
          {stats.map(({ n, label }, at) => (
            <View key={label} style={[s.stat, at > 0 && s.second]}>
              <Text style={s.figure}>{n}</Text>
              <Text numberOfLines={1} style={s.label}>
                {label}
              </Text>
            </View>
          ))}
        </View>
      )}
      {earned.length > 0 && (
        <View style={[s.badges, stats.length > 0 && s.ruled]}>
          {earned.slice(0, BADGES).map(({ id, key, tier }, at) => (
            <BadgeImage
              key={id}
              art={contribArtKey(key, tier)}
              size={36}
              ring={c.surface}
              style={at > 0 && s.overlapping}
            />
          ))}
          <Text style={s.badgeCount}>{t.contribBadgeCount(earned.length)}</Text>
        </View>
      )}
    </Pressable>
  );
}

interface FirstStepCardProps {
  badges: FamilyBadges | null;
  onPress: () => void;
}

function FirstStepCard({ badges, onPress }: FirstStepCardProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { evaluates } = useServiceOffers();
  // Stays null when the service doesn't evaluate or `badges` is missing. A plain icon in a circle
  // of the same size, 54, then takes the place of the badge, so the layout doesn't shift.
  const next = evaluates ? badges && nextOf(badges, FIRST) : null;
  // Asks whether the badge is in the family's list at all, whatever its tier. This switches the
  // wording from the first badge to the next one.
  const hasFirst = !!badges?.badges.some(({ key }) => key === FIRST);
  // The line with the remaining number needs `next`, but the explanation needs just `evaluates`.
  // Without `next` it is worded for 1 remaining.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.contribCardTitle}
      onPress={onPress}
      style={[s.card, s.soft]}
    >
      {next ? (
        <BadgeImage art={contribArtKey(FIRST, next.tier)} size={54} />
      ) : (
        <View style={s.placeholder}>
          <MIcon name="workspacePremium" size={26} color={c.accentText} />
        </View>
      )}
      <View style={s.texts}>
        {next && (
          <Text style={s.next}>
            {`${hasFirst ? t.contribNextBadge : t.contribFirstBadge} · ${t.contribNextLeft(next.remaining)}`}
          </Text>
        )}
        {evaluates && <Text style={s.how}>{t.contribNextHow(next?.remaining ?? 1)}</Text>}
        <Text numberOfLines={2} style={s.label}>
          {t.contribEmpty}
        </Text>
      </View>
      <IconChevronRight size={16} color={c.chevron} />
    </Pressable>
  );
}

/**
 * `soft` is applied after `card`, so it can turn the column into a row and cancel the shadow and
 * outline. In the full card, four badges of 36, with each after the first pulled 12 to the left,
 * take up 36 + 3 × 24 = 108.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    gap: 14,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  soft: {
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: c.tint,
    boxShadow: undefined,
    outlineWidth: 0,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  stats: { flexDirection: 'row' },
  stat: { flex: 1, gap: 2 },
  second: { paddingLeft: 16, borderLeftWidth: 1, borderLeftColor: c.line },
  figure: {
    fontFamily: Font.bold,
    fontSize: 28,
    lineHeight: 36,
    fontVariant: ['tabular-nums'],
    color: c.ink,
  },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  badges: { flexDirection: 'row', alignItems: 'center' },
  ruled: { paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
  overlapping: { marginLeft: -12 },
  badgeCount: {
    marginLeft: 10,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  placeholder: {
    width: 54,
    height: 54,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 27,
    backgroundColor: c.surface,
  },
  texts: { flex: 1, gap: 3 },
  next: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accentText },
  how: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
}));
