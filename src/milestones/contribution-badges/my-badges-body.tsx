/*
 * Draws the wall of badges from the one `FamilyBadges` answer that the parent hands in, without
 * fetching or storing anything itself. `MyBadgesBody` first deals with missing data, then picks
 * between the three progress parts and an invitation to begin; the special badges follow in both
 * cases. `Latest`, `Reach` and `Actions` get the same two props and work out counts and steps with
 * the helpers of `./rules`, so their numbers agree. Each tap goes back up through `onPick`, and
 * the parent decides what it opens.
 */
import { Fragment } from 'react';
import { Pressable, View } from 'react-native';

import { type FamilyBadges } from '@/api/wire/contributions';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BadgeImage } from '../badge-image';
import { badgeDate } from '../badge-texts';
import { BadgeCell, BadgeSection, NoBadgeYet, SectionHead } from '../wall/badge-cells';
import { LatestBadgeCard } from '../wall/latest-badge-card';
import { ProgressBar } from '../wall/progress-bar';
import { type ContribBadgePick } from './pick';
import {
  ACTION_ORDER,
  actionVisible,
  contribArtKey,
  earnedTiers,
  haveOf,
  nextOf,
  recentContrib,
} from './rules';
import { specialCells } from './special-cells';
import { contribHow, contribTitle } from './texts';

interface MyBadgesBodyProps {
  /**
   * Null while there are no badges to show. Unless `failed` is set as well, nothing is drawn then.
   */
  data: FamilyBadges | null;
  /** The badges could not be fetched. */
  failed: boolean;
  onPick: (pick: ContribBadgePick) => void;
}

/**
 * `of` can't be null here, because `MyBadgesBody` returns before it builds these props when there
 * is no data.
 */
interface PartProps {
  of: FamilyBadges;
  onPick: MyBadgesBodyProps['onPick'];
}

/** All that the family has earned by what it gave to the shared catalogue. */
export function MyBadgesBody({ data, failed, onPick }: MyBadgesBodyProps) {
  // Both hooks come before the early returns, since React needs the same hooks in the same order
  // at each render.
  const s = useStyles();
  const t = useStrings();
  if (!data) {
    // A failed fetch is only told when there is nothing else to show. With `data` at hand this
    // branch isn't reached, and the badges stay on the wall.
    if (!failed) return null;
    return (
      <View style={[s.card, s.failed]}>
        <Text style={s.failedText}>{t.contribBadges.loadFailed}</Text>
      </View>
    );
  }
  const part = { of: data, onPick };
  // A count is enough, even without a badge: 2 covers with an empty badge list make this true.
  // `c_reach` isn't part of `ACTION_ORDER`, so it counts here only through an earned badge.
  const hasBegun = data.badges.length > 0 || ACTION_ORDER.some((key) => haveOf(data, key) > 0);
  return (
    <>
      {hasBegun ? (
        <>
          <Latest {...part} />
          <Reach {...part} />
          <Actions {...part} />
        </>
      ) : (
        <NoBadgeYet art="c_first-1" text={t.contribBadges.empty} />
      )}
      <BadgeSection title={t.contribBadges.specialTitle}>
        {specialCells(t, data).map(({ id, key, pick, ...cell }) => (
          <BadgeCell
            key={id}
            {...cell}
            art={key}
            title={t.contribBadges.once[key]}
            onPress={() => onPick(pick)}
          />
        ))}
      </BadgeSection>
    </>
  );
}

function Latest({ of, onPick }: PartProps) {
  const t = useStrings();
  // When a title and its badge have the same date, the title sorts first and is the one shown. The
  // list can be empty, as `hasBegun` may come from counts alone.
  const [badge] = recentContrib(of);
  if (!badge) return null;
  // With a book, the card's line is the book's title, otherwise the way the badge is earned. That
  // text loses its first line break, because `replace` with a string changes one match only.
  const { key, tier, date, book } = badge;
  return (
    <LatestBadgeCard
      art={contribArtKey(key, tier)}
      kicker={t.milestones.latestKicker(badgeDate(t, date))}
      title={contribTitle(t, badge)}
      line={book ? t.common.bookTitle(book.title) : contribHow(t, key, tier, of).replace('\n', '')}
      onPress={() => onPick({ kind: 'badge', badge })}
    />
  );
}

function Reach({ of, onPick }: PartProps) {
  const t = useStrings();
  const key = 'c_reach';
  const earned = earnedTiers(of, key);
  // Null when no listed tier is higher than the highest earned one; the locked cell at the end is
  // then left out.
  const next = nextOf(of, key);
  // Progress towards the first tier alone doesn't bring up this section.
  if (earned.length === 0) return null;
  // Without a list of tiers the earned ones are the total. `Math.max` below keeps the total from
  // falling behind: 4 earned badges with 3 listed tiers read as 4 of 4.
  const all = of.tiers[key]?.length ?? earned.length;
  return (
    <BadgeSection
      title={t.contribBadges.reachTitle}
      right={t.milestones.ofTotal(earned.length, Math.max(all, earned.length))}
    >
      {earned.map((badge) => (
        <BadgeCell
          key={badge.id}
          art={contribArtKey(key, badge.tier)}
          title={t.contribBadges.topMeta(badge.tier)}
          sub={badgeDate(t, badge.date)}
          onPress={() => onPick({ kind: 'badge', badge })}
        />
      ))}
      {next && (
        <BadgeCell
          art={contribArtKey(key, next.tier)}
          title={t.contribBadges.topMeta(next.tier)}
          sub={t.contribBadges.of(next.have, next.tier)}
          locked
          progress={next.progress}
          onPress={() => onPick({ kind: 'series', key })}
        />
      )}
    </BadgeSection>
  );
}

function Actions({ of, onPick }: PartProps) {
  const s = useStyles();
  // `t` is only the `contribBadges` part of the strings here, unlike in the other components
  // above.
  const { contribBadges: t } = useStrings();
  // The filter runs before the map, so `at` counts visible rows and the first has no divider.
  // `c_first` is visible even at 0, so the card is never empty.
  return (
    <View>
      <SectionHead title={t.actionsTitle} />
      <View style={s.card}>
        {ACTION_ORDER.filter((key) => actionVisible(of, key)).map((key, at) => {
          // Undefined until the first tier is earned. The row then shows the picture of the first
          // listed tier, locked.
          const top = earnedTiers(of, key).at(-1)?.tier;
          // With tiers 1, 10 and 50, the first two earned and 12 done, `top` is 10, `next.tier` is
          // 50 and the bar stands at 12 / 50 = 0.24.
          const next = nextOf(of, key);
          const label = t.row[key](haveOf(of, key));
          return (
            <Fragment key={key}>
              {at > 0 && <View style={s.divider} />}
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={label}
                onPress={() => onPick({ kind: 'series', key })}
                style={({ pressed }) => [s.row, pressed && s.pressed]}
              >
                <BadgeImage
                  art={contribArtKey(key, top ?? of.tiers[key]?.[0])}
                  size={44}
                  locked={!top}
                />
                <View style={s.texts}>
                  <Text style={s.label}>{label}</Text>
                  {next ? (
                    <View style={s.way}>
                      <ProgressBar progress={next.progress} style={s.bar} />
                      <Text style={s.meta}>{t.of(next.have, next.tier)}</Text>
                    </View>
                  ) : (
                    <Text style={s.meta}>{t.allDone}</Text>
                  )}
                </View>
                {next && <BadgeImage art={contribArtKey(key, next.tier)} size={32} locked />}
              </Pressable>
            </Fragment>
          );
        })}
      </View>
    </View>
  );
}

/**
 * A row's least height is its picture plus the padding: 44 + 2 × 10 = 64. Change them together.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
  failed: { padding: 28 },
  failedText: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
    textAlign: 'center',
  },
  divider: { height: 1, marginHorizontal: 16, backgroundColor: wash(c, 0.07) },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 4 },
  label: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  way: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  bar: { flex: 1, maxWidth: 120 },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
}));
