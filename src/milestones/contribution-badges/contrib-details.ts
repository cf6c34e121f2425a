/*
 * Turns a picked contribution badge into the texts, picture and books of its sheet, and a series
 * into a timeline of steps. The kind of pick decides the path: an earned badge is described by
 * itself, a series by the last tier reached or else by the next one, and the rest as locked. The
 * timeline is built from the result of `contribDetails`, whose `series` tells whether there are
 * steps at all and whose `badge` marks the current one. Nothing here loads or stores anything.
 */
import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';
import { isContentTag } from '@/constants/content-notes';
import { diffDays, localDate } from '@/lib/day';
import { type UiStrings } from '@/strings';

import { badgeDate } from '../badge-texts';
import { type ContribBadgePick } from './pick';
import { contribArtKey, earnedTiers, haveOf, isOnceKey, nextOf, TITLE_BADGES } from './rules';
import { contribHow, contribTitle } from './texts';

type BadgeBook = NonNullable<ContribBadge['book']>;

interface ContribBookLink {
  book: BadgeBook;
  meta: string | null;
}

/**
 * What the sheet shows for one pick. `badge` is set exactly when `locked` is false.
 */
interface ContribDetails {
  art: string;
  locked: boolean;
  title: string;
  how: string;
  /**
   * The date for an earned badge; for a locked one, usually what is still missing.
   */
  line: string;
  /**
   * Null for badges without tiers, which therefore get no timeline.
   */
  series: string | null;
  badge: ContribBadge | null;
  books: ContribBookLink[];
}

/**
 * The given details are spread last, so they win over these defaults.
 */
const locked = (details: Partial<ContribDetails> & { art: string }): ContribDetails => ({
  locked: true,
  title: '',
  how: '',
  line: '',
  series: null,
  badge: null,
  books: [],
  ...details,
});

/** What the sheet of a contribution badge tells. */
export function contribDetails(
  t: UiStrings,
  pick: ContribBadgePick,
  of: FamilyBadges,
): ContribDetails {
  const { contribBadges: words } = t;
  switch (pick.kind) {
    case 'badge':
      // A badge that can be earned without tiers has no series to show around it.
      return earnedDetails(t, pick.badge, of, isOnceKey(pick.badge.key) ? null : pick.badge.key);
    case 'series':
      return seriesDetails(t, pick.key, of);
    case 'allround':
      return locked({
        art: 'c_allround',
        title: words.once.c_allround,
        how: contribHow(t, 'c_allround', null, of),
        line: words.allroundLocked(of.allround.have, of.allround.need),
      });
    case 'locked':
      return locked({
        art: pick.key,
        title: words.once[pick.key],
        how: lockedHow(t, pick.key, of),
        line: t.milestones.notYet,
      });
    // A title hangs on one tier of another series, so the count of that series tells what is left:
    // at tier 500 with 120 done, 380. The lower bound of 0 keeps a count beyond the tier from
    // going negative.
    case 'title': {
      const { series, tier } = TITLE_BADGES[pick.key];
      return locked({
        art: pick.key,
        title: words.once[pick.key],
        how: contribHow(t, pick.key, null, of),
        line: words.left(Math.max(0, tier - haveOf(of, series))),
      });
    }
    // Without a book on its way, the sheet still explains the badge but has neither a progress
    // line nor a book.
    case 'guideNear': {
      const near = of.guide_near;
      return locked({
        art: 'c_guide',
        title: words.once.c_guide,
        how: contribHow(t, 'c_guide', null, of),
        line: near ? words.guideNear(near.have, near.need) : '',
        books: near?.book ? [{ book: near.book, meta: null }] : [],
      });
    }
  }
}

type LockedKey = Extract<ContribBadgePick, { kind: 'locked' }>['key'];

function lockedHow(t: UiStrings, key: LockedKey, of: FamilyBadges): string {
  const { lockedHow: how } = t.contribBadges;
  if (key === 'c_guide') return contribHow(t, key, null, of);
  if (key !== 'c_founder') return how[key];
  // Without a founder window, today's date stands in, so that the sentence still has a date.
  return how.c_founder(badgeDate(t, of.founder_window?.end ?? localDate()));
}

function earnedDetails(
  t: UiStrings,
  badge: ContribBadge,
  of: FamilyBadges,
  series: string | null,
): ContribDetails {
  return {
    art: contribArtKey(badge.key, badge.tier),
    locked: false,
    title: contribTitle(t, badge),
    how: contribHow(t, badge.key, badge.tier, of),
    line: badgeDate(t, badge.date),
    series,
    badge,
    books: series === 'c_reach' ? topBooks(t, of) : booksOf(t, badge, of),
  };
}

function seriesDetails(t: UiStrings, key: string, of: FamilyBadges): ContribDetails {
  // `earnedTiers` puts lower tiers first, so the last one is the highest reached.
  const top = earnedTiers(of, key).at(-1);
  if (top) return earnedDetails(t, top, of, key);
  const next = nextOf(of, key);
  // Nothing earned and no next step, for example a key without tiers: an empty locked sheet rather
  // than an error.
  if (!next) return locked({ art: '', series: key });
  return locked({
    art: contribArtKey(key, next.tier),
    title: contribTitle(t, next),
    how: contribHow(t, key, next.tier, of),
    line: t.contribBadges.left(next.remaining),
    series: key,
    books: key === 'c_reach' ? topBooks(t, of) : [],
  });
}

/** The books with which the family has helped the most other families. */
const topBooks = (t: UiStrings, { top = [] }: FamilyBadges): ContribBookLink[] =>
  top.map(({ book, n }) => ({ book, meta: t.contribBadges.topMeta(n) }));

function booksOf(t: UiStrings, badge: ContribBadge, { badges }: FamilyBadges): ContribBookLink[] {
  if (badge.key === 'c_guide') return badge.book ? [{ book: badge.book, meta: null }] : [];
  if (badge.key !== 'c_safety') return [];
  // Lists the books of all safety badges, not just of the picked one, because this badge can be
  // earned repeatedly. A tag that isn't a known content tag leaves the book without a note.
  return badges.flatMap(({ key, book, detail }) => {
    if (key !== 'c_safety' || !book) return [];
    const tag = detail?.tag;
    const meta = isContentTag(tag) ? t.contribBadges.safetyMeta(t.contentTags[tag]) : null;
    return [{ book, meta }];
  });
}

/** The steps of a series that were reached, and the next one. */
export function contribTimeline(
  t: UiStrings,
  { series, badge: picked }: Pick<ContribDetails, 'series' | 'badge'>,
  of: FamilyBadges,
) {
  if (!series) return [];
  const { contribBadges: words } = t;
  const isReach = series === 'c_reach';
  const labelOf = (tier: number) => (isReach ? words.topMeta(tier) : String(tier));
  const earned = earnedTiers(of, series);
  const steps = earned.map(({ id, tier, date }, at) => {
    // Days since the step before, so the first step has none: from 2025-01-01 to 2025-02-02 it is
    // 32 days.
    const gap = at > 0 ? t.milestones.daysGap(diffDays(earned[at - 1].date, date)) : '';
    const isThis = id === picked?.id;
    return {
      id,
      label: labelOf(tier),
      sub: badgeDate(t, date),
      right: isThis ? t.milestones.thisOne(gap) : gap,
      isThis,
      isNext: false,
    };
  });
  const next = nextOf(of, series);
  // The next step needs an earned one before it.
  if (next && steps.length > 0) {
    const left = isReach ? words.leftFamilies : words.left;
    steps.push({
      id: 'next',
      label: labelOf(next.tier),
      sub: left(next.remaining),
      right: '',
      isThis: false,
      isNext: true,
    });
  }
  // A single step is no timeline. One earned tier with a next one gives two steps and is shown;
  // one earned tier with nothing after it gives an empty list.
  return steps.length > 1 ? steps : [];
}
