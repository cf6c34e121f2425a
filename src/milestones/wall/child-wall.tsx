/*
 * Lays out what a child has earned: the latest badge on top, then the series, the rereads and the
 * one-time badges. The evaluated state comes in ready-made, and this code only chooses what to
 * show and words it. A tap is reported as a `MilestonePick` whose kind tells the sheet whether it
 * was an earned badge, a next target or a one-time milestone.
 */
import { companionLabel, type FamilyMember } from '@/api/family-members';
import { otherYear } from '@/lib/day';
import { type UiStrings } from '@/strings';
import { useServiceOffers } from '@/sync/service-offers';
import { useStrings } from '@/ui/use-strings';

import { artKey, type EarnedBadge, type NextTarget, TIERS } from '../badge';
import { badgeDate, badgeHow, badgeTitle, contextBook, remainingText } from '../badge-texts';
import { type MilestoneState } from '../milestones';
import { type MilestoneSeries } from '../series';
import { type MilestonePick } from '../sheet/pick';
import { type OnceMilestone } from '../special-badges';
import { BadgeCell, BadgeSection, NoBadgeYet } from './badge-cells';
import { LatestBadgeCard } from './latest-badge-card';

interface ChildWallProps {
  state: MilestoneState;
  members: FamilyMember[];
  onPick: (pick: MilestonePick) => void;
}

/** All that a child has earned, and what comes next. */
export function ChildWall({ state, members, onPick }: ChildWallProps) {
  const t = useStrings();
  const { evaluates } = useServiceOffers();
  // Takes the last entry, so `state.earned` has to be in order of time, oldest first.
  const newest = state.earned.at(-1);
  // Without any badge the wall ends here, so next targets and locked badges are not shown either.
  if (!newest) return <NoBadgeYet art="first" text={t.milestones.empty} />;
  // Only an evaluation tells which abilities a book supports.
  const canBeEarned = ({ key }: OnceMilestone) => key !== 'six' || evaluates;
  // An earned badge stays on the wall whatever the service offers. The offer matters only for a
  // locked one, which would otherwise promise something out of reach.
  const special = state.once.filter(
    (once) => once.earned.length > 0 || (once.showLocked && canBeEarned(once)),
  );
  // The latest badge's line names its book, or tells how the badge is earned if there is no such
  // book.
  return (
    <>
      <LatestBadgeCard
        art={artKey(newest.key, newest.tier)}
        kicker={t.milestones.latestKicker(badgeDate(t, newest.date))}
        title={badgeTitle(t, newest)}
        line={contextLine(t, newest, members) ?? badgeHow(t, newest.key, newest.tier)}
        onPress={() => onPick({ kind: 'earned', badge: newest })}
      />
      {state.series.map((series) => (
        <SeriesSection
          key={series.key}
          series={series}
          right={
            series.key === 'streak'
              ? t.milestones.longest(state.longestStreak)
              : t.milestones.ofTotal(series.earned.length, TIERS[series.key].length)
          }
          onPick={onPick}
        />
      ))}
      <SeriesSection series={state.reread} right={t.milestones.perBook} onPick={onPick} />
      {special.length > 0 && (
        <BadgeSection title={t.milestones.onceTitle}>
          {special.map((once) => (
            <OnceCell key={once.key} once={once} onPick={onPick} />
          ))}
        </BadgeSection>
      )}
    </>
  );
}

/** The book behind a badge, and who read along. */
function contextLine(t: UiStrings, badge: EarnedBadge, members: FamilyMember[]): string | null {
  const book = contextBook(badge);
  return book ? t.milestones.context(book, companionLabel(badge.log, members)) : null;
}

interface SeriesSectionProps {
  series: MilestoneSeries;
  right: string;
  onPick: ChildWallProps['onPick'];
}

/**
 * Serves both the tier series and the rereads. In a series the tier names the cell and the date
 * stands below. For rereads the book's title names it, and the tier moves to the line below.
 */
function SeriesSection({ series: { key, earned, next }, right, onPick }: SeriesSectionProps) {
  const t = useStrings();
  // Avoids a heading over an empty grid. A next target alone is enough to keep the section.
  if (earned.length === 0 && !next) return null;
  const nameOf = ({ tier, book }: EarnedBadge | NextTarget) =>
    key === 'reread' ? (book?.title ?? '') : t.milestones.short[key](tier ?? 0);
  // Characters 5 and 6 of the date, counted from 0, are the month, and `Number` drops the leading
  // zero: 03 becomes 3.
  const subOf = ({ tier, date }: EarnedBadge) =>
    key === 'reread'
      ? t.milestones.rereadSub(tier ?? 0, Number(date.slice(5, 7)), otherYear(date))
      : badgeDate(t, date);
  return (
    <BadgeSection title={t.milestones.series[key]} right={right}>
      {earned.map((badge) => (
        <BadgeCell
          key={badge.id}
          art={artKey(key, badge.tier)}
          title={nameOf(badge)}
          sub={subOf(badge)}
          onPress={() => onPick({ kind: 'earned', badge })}
        />
      ))}
      {next && (
        <BadgeCell
          art={artKey(key, next.tier)}
          title={nameOf(next)}
          sub={remainingText(t, next)}
          locked
          progress={next.progress}
          onPress={() => onPick({ kind: 'next', next })}
        />
      )}
    </BadgeSection>
  );
}

/**
 * Passes on the whole milestone instead of its newest badge, so that the sheet also has the
 * earlier times and the entries under way.
 */
function OnceCell({ once, onPick }: { once: OnceMilestone; onPick: ChildWallProps['onPick'] }) {
  const t = useStrings();
  const { key, earned, progress } = once;
  const newest = earned.at(-1);
  const onPress = () => onPick({ kind: 'once', once });
  // Not earned yet. With 7 of 10 the bar gets 0.7; a null progress goes through as null, and the
  // cell then leaves out both the line and the bar.
  if (!newest) {
    return (
      <BadgeCell
        art={key}
        title={t.milestones.once[key]}
        sub={progress && t.milestones.progressOf(progress.have, progress.need)}
        locked
        progress={progress && progress.have / progress.need}
        onPress={onPress}
      />
    );
  }
  const date = badgeDate(t, newest.date);
  // One badge shows just its date. With three, the line is made from the count 3 and the date of
  // the newest.
  return (
    <BadgeCell
      art={key}
      title={badgeTitle(t, newest)}
      sub={earned.length > 1 ? t.milestones.manyTimes(key, earned.length, date) : date}
      onPress={onPress}
    />
  );
}
