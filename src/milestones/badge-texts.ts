import { isUnidentified } from '@/lib/book-title';
import { addDays, localDate, otherYear } from '@/lib/day';
import { type UiStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';

import {
  type BadgeBook,
  type BadgeKey,
  type EarnedBadge,
  isTiered,
  type NextTarget,
  TIERS,
} from './badge';
import { type MilestoneState } from './milestones';

interface NamedBadge {
  key: BadgeKey;
  tier: number | null;
  book: BadgeBook | null;
  age?: number | null;
}

export function badgeTitle(texts: UiStrings, badge: NamedBadge): string {
  const { milestones: t } = texts;
  const { key, age, book } = badge;
  const tier = badge.tier ?? 0;
  if (key === 'reread') return t.reread(book ? shownTitle(book, texts) : '', tier);
  if (isTiered(key)) return t[key](tier);
  return key === 'birthday' && age ? t.birthdayAge(age) : t.once[key];
}

export const badgeHow = (
  { milestones: t }: UiStrings,
  key: BadgeKey,
  tier?: number | null,
): string => (isTiered(key) ? t.how[key](tier ?? TIERS[key][0]) : t.how[key]);

/** The day in words, with its year only if that isn't the present one. */
export function badgeDate(
  { milestones: t }: UiStrings,
  day: string,
  today: string = localDate(),
): string {
  const [, month, date] = day.split('-').map(Number);
  const year = otherYear(day, today);
  return year ? t.dateYMD(year, month, date) : t.dateMD(month, date);
}

/** Badges that are shown together with the title of the book whose reading earned them. */
const NAMES_ITS_BOOK = new Set<BadgeKey>([
  'count',
  'books',
  'first',
  'english',
  'solo',
  'birthday',
  'relay',
]);

/**
 * The book or set to name beside a badge. Null for a badge that names none, and while its book is
 * still being identified.
 */
export function contextBook({ key, log, book }: EarnedBadge): string | null {
  if (key === 'set') return book?.title || log.title;
  return NAMES_ITS_BOOK.has(key) && !isUnidentified(log) ? log.title : null;
}

export function remainingText(
  { milestones: t }: UiStrings,
  { key, remaining }: NextTarget,
): string {
  const left = {
    count: t.leftTimes,
    books: t.leftBooks,
    streak: t.leftDays,
    months: t.leftMonths,
    plan: t.leftWeeks,
    reread: t.leftRereads,
  };
  return left[key](remaining);
}

/** A badge is near while less than this part of the whole way is missing. */
const NEAR = 0.25;

/**
 * One line to make the family curious: about the next badge if it is near, or else the newest one.
 */
export function teaserLine(t: UiStrings, state: MilestoneState): string | null {
  const newest = state.earned.at(-1);
  if (!newest) return null;
  const missing = ({ remaining, tier }: NextTarget) => remaining / tier;
  const [nearest] = [...state.series, state.reread]
    .flatMap(({ next }) => next ?? [])
    .filter((next) => next.remaining > 0 && missing(next) < NEAR)
    .sort((a, b) => missing(a) - missing(b));
  return nearest
    ? t.milestones.untilNext(badgeTitle(t, nearest), remainingText(t, nearest))
    : t.milestones.latest(badgeTitle(t, newest), badgeDate(t, newest.date));
}

function whyNow(t: UiStrings, badge: EarnedBadge, state: MilestoneState): string {
  const { key, tier, book, count = 0, since } = badge;
  const today = localDate();
  if ((key === 'count' || key === 'books') && state.firstDay)
    return t.milestones.sinceFirst(badgeDate(t, state.firstDay));
  if (key === 'streak' && tier)
    return t.milestones.sinceStreak(badgeDate(t, addDays(today, 1 - tier)));
  if (key === 'list' && book)
    return t.milestones.listSince(book.title, count, badgeDate(t, since ?? today));
  return t.milestones.todayGot;
}

/** The text about new badges, shown before the reading that earns them is saved. */
export function achievementCopy(
  t: UiStrings,
  badges: EarnedBadge[],
  state: MilestoneState,
): { title: string; sub: string } {
  const titles = badges.map((badge) => badgeTitle(t, badge));
  if (badges.length > 2)
    return { title: t.milestones.manyTogether(badges.length), sub: titles.join(t.milestones.sep) };
  if (badges.length === 2) return { title: titles.join(' · '), sub: t.milestones.twoTogether };
  return { title: titles[0], sub: whyNow(t, badges[0], state) };
}
