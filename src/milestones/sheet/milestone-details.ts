/*
 * Prepares the texts and data that describe one picked milestone. `milestoneDetails` handles three
 * kinds of pick: a step still to come, a milestone without steps, or an earned badge. Its
 * `timeline` and `badge` then go into `timelineOf`, together with the same state, to list the
 * steps of the series. `linkOf` supplies the book or list to open, and the texts come from the
 * strings passed in.
 */
import { companionLabel, type FamilyMember } from '@/api/family-members';
import { addDays, diffDays, localDate, otherYear } from '@/lib/day';
import { type UiStrings } from '@/strings';

import { artKey, type EarnedBadge, isTiered, type NextTarget, type TieredKey } from '../badge';
import { badgeDate, badgeHow, badgeTitle, contextBook, remainingText } from '../badge-texts';
import { type MilestoneState } from '../milestones';
import { type OnceMilestone } from '../special-badges';
import { type BadgeLink } from './parts';
import { type MilestonePick } from './pick';

/** Where an earned badge leads. */
export function linkOf(badge: EarnedBadge): BadgeLink | null {
  const { key, book, log } = badge;
  // For this key `book` describes a reading list, so its id goes to the list route. Without it
  // there is no link, not even to the book that was read.
  if (key === 'list')
    return book && { route: 'list', id: book.book_id, title: book.title, cover: null };
  // A badge of these two kinds without a `book` falls through to the book of its reading.
  if (book && (key === 'reread' || key === 'set'))
    return { route: 'book', id: book.book_id, title: book.title, cover: book.cover_url };
  const title = contextBook(badge);
  return title ? { route: 'book', id: log.book_id, title, cover: log.cover_url } : null;
}

/** When the badge was earned, and who read along. */
function dateWho(t: UiStrings, badge: EarnedBadge, members: FamilyMember[]): string {
  // The companion is named only if the badge has both a link and a book for context; otherwise the
  // filter leaves the date alone.
  const who = linkOf(badge) && contextBook(badge) && companionLabel(badge.log, members);
  return [badgeDate(t, badge.date), who].filter(Boolean).join(' · ');
}

interface MilestoneDetails {
  art: string;
  locked: boolean;
  title: string;
  how: string;
  line: string;
  /** The series whose steps are shown; with `bookId`, only the steps of this book. */
  timeline: { key: TieredKey; bookId?: string } | null;
  /**
   * Null as well when `items` has several entries, since one link could not stand for all of them.
   */
  link: BadgeLink | null;
  /** Each of the times that the badge was earned, if there were several. */
  items: EarnedBadge[];
  going: OnceMilestone['going'];
  /** The earned badge that can be shared. */
  badge: EarnedBadge | null;
}

export function milestoneDetails(
  t: UiStrings,
  pick: MilestonePick,
  state: MilestoneState,
  members: FamilyMember[],
): MilestoneDetails {
  if (pick.kind === 'next') return nextDetails(t, pick.next);
  if (pick.kind === 'once') return onceDetails(t, pick.once, members);

  const { badge } = pick;
  const { key, tier, book } = badge;
  // Badges of a series find nothing here, which leaves `items` empty and `going` undefined.
  const once = state.once.find((one) => one.key === key);
  const items = once && once.earned.length > 1 ? once.earned : [];
  const isTimed = tier !== null && isTiered(key);
  // Only rereading is counted per book, so only there is the timeline narrowed to one; other
  // series show all their steps.
  return {
    art: artKey(key, tier),
    locked: false,
    title: badgeTitle(t, badge),
    how: badgeHow(t, key, tier),
    line: dateWho(t, badge, members),
    timeline: isTimed ? { key, bookId: key === 'reread' ? book?.book_id : undefined } : null,
    link: items.length > 0 ? null : linkOf(badge),
    items,
    going: once?.going,
    badge,
  };
}

function nextDetails(t: UiStrings, next: NextTarget): MilestoneDetails {
  const { key, tier, book } = next;
  return {
    art: artKey(key, tier),
    locked: true,
    title: badgeTitle(t, next),
    how: badgeHow(t, key, tier),
    line: remainingText(t, next),
    timeline: { key, bookId: book?.book_id },
    link: book && { route: 'book', id: book.book_id, title: book.title, cover: book.cover_url },
    items: [],
    going: [],
    badge: null,
  };
}

function onceDetails(
  t: UiStrings,
  { key, earned, progress, going = [] }: OnceMilestone,
  members: FamilyMember[],
): MilestoneDetails {
  // The last entry counts as the newest. Without any, the milestone is locked and cannot be
  // shared.
  const latest = earned.at(-1) ?? null;
  const notYet = progress
    ? t.milestones.progressOf(progress.have, progress.need)
    : t.milestones.notYet;
  // The line is the date once earned, empty while something in `going` is under way, and otherwise
  // the progress or a plain "not yet".
  return {
    art: key,
    locked: !latest,
    title: latest ? badgeTitle(t, latest) : t.milestones.once[key],
    how: badgeHow(t, key),
    line: latest ? dateWho(t, latest, members) : going.length > 0 ? '' : notYet,
    timeline: null,
    link: latest && earned.length === 1 ? linkOf(latest) : null,
    items: earned.length > 1 ? earned : [],
    going,
    badge: latest,
  };
}

interface Step {
  id: string;
  label: string;
  sub: string;
  right: string;
  isThis: boolean;
  isNext: boolean;
}

/** With fewer readings than this in the last 30 days, no date is guessed. */
const LEAST_PACE = 10;

/** When the child reaches the next step if it reads on as in the last 30 days. */
function estimate(t: UiStrings, { key, remaining }: NextTarget, last30: number): string {
  // The minimum also keeps the division below from meeting a zero.
  if (key !== 'count' || last30 < LEAST_PACE) return '';
  // With 7 readings left and 20 in the last 30 days, 7 * 30 / 20 = 10.5 is rounded up to 11 days
  // from today.
  const day = addDays(localDate(), Math.ceil((remaining * 30) / last30));
  // Characters 5 and 6 of the day are its month: '2025-03-14' gives 3.
  return t.milestones.eta(Number(day.slice(5, 7)), otherYear(day));
}

/** The way of a series: what was reached, how long each step took, and what comes next. */
export function timelineOf(
  t: UiStrings,
  { timeline, badge: picked }: Pick<MilestoneDetails, 'timeline' | 'badge'>,
  state: MilestoneState,
): Step[] {
  if (!timeline) return [];
  const { key, bookId } = timeline;
  // The reread series is kept apart from the others in the state, so it is added for the search.
  const series = [...state.series, state.reread].find((one) => one.key === key);
  const isOfBook = ({ book }: EarnedBadge | NextTarget) => !bookId || book?.book_id === bookId;
  const labelOf = (tier: number | null) => t.milestones.short[key](tier ?? 0);

  const earned = series?.earned.filter(isOfBook) ?? [];
  const steps = earned.map(({ id, tier, date }, at): Step => {
    // A step is measured from the one before it, the first from `firstDay`. Steps on 1 and 15
    // January are 14 days apart; with no first day the gap stays empty. This relies on `earned`
    // being in order of date.
    const since = at > 0 ? earned[at - 1].date : state.firstDay;
    const days = since ? diffDays(since, date) : 0;
    const gap = !since ? '' : at > 0 ? t.milestones.daysGap(days) : t.milestones.sinceStart(days);
    const isThis = id === picked?.id;
    const right = isThis ? t.milestones.thisOne(gap) : gap;
    return { id, label: labelOf(tier), sub: badgeDate(t, date), right, isThis, isNext: false };
  });
  const next = series?.next;
  // The next reread target may belong to another book than the one shown, and is then left out.
  if (next && isOfBook(next)) {
    steps.push({
      id: 'next',
      label: labelOf(next.tier),
      sub: remainingText(t, next),
      right: estimate(t, next, state.last30),
      isThis: false,
      isNext: true,
    });
  }
  // A single step shows no way, so the list stays empty until there are two, the coming one
  // included.
  return steps.length > 1 ? steps : [];
}
