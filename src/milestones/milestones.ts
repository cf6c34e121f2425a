import { type FamilyMember, getCachedMembers } from '@/api/family-members';
import { addDays, ageMonthsAt, firstDayAhead, localDate } from '@/lib/day';
import { addTo } from '@/lib/groups';
import { type AnalyticsLog, listLogsForAnalytics } from '@/store/analytics-logs';
import { listBookLists } from '@/store/book-lists';
import { type BookRef, listBookRefs } from '@/store/books';
import { type Child, listChildren } from '@/store/children';
import { listItemsOfLists } from '@/store/list-items';
import { listPlanHistory, type PlanHistoryEntry } from '@/store/plans';
import { getFirstReads, type ReadingTime } from '@/store/reading-stats';
import { listSetVolumeIds } from '@/store/sets';
import { untilChange } from '@/store/until-change';

import { type EarnedBadge, type OnceKey, type TieredKey } from './badge';
import { homeShelf } from './home-shelf';
import { type ReadingRhythm, rhythmOf } from './rhythm';
import {
  booksSeries,
  byReadTime,
  countSeries,
  daysWith,
  type MilestoneSeries,
  monthsSeries,
  planSeries,
  rereadSeries,
  streakDaysOf,
  streakSeries,
} from './series';
import {
  birthdayBadge,
  englishBadge,
  familyBadge,
  firstBadge,
  genresBadge,
  listBadge,
  type MilestoneList,
  olderSiblings,
  type OnceMilestone,
  relayBadge,
  setBadge,
  sixBadge,
  soloBadge,
} from './special-badges';

/** What a child's milestones are computed from. */
export interface MilestoneInput {
  child: Child | null;
  /** Sorted by the time of reading. */
  logs: AnalyticsLog[];
  plans: PlanHistoryEntry[];
  /** The volumes of each set that the child has begun. */
  setVolumes: Map<string, string[]>;
  setRefs: Map<string, BookRef>;
  /** When an older sibling first read each book; null if there is no older sibling. */
  readBefore: Map<string, ReadingTime> | null;
  shelfHasEnglish: boolean;
  members: FamilyMember[];
  lists: MilestoneList[];
}

export interface MilestoneState {
  /** The newest last. */
  earned: EarnedBadge[];
  series: MilestoneSeries[];
  reread: MilestoneSeries;
  once: OnceMilestone[];
  longestStreak: number;
  currentStreak: number;
  /** Readings of the last 30 days. */
  last30: number;
  firstDay: string | null;
  rhythm: ReadingRhythm;
  readYesterday: boolean;
  /** Only yesterday is missing: a reading of that day, logged now, carries the streak on. */
  canBridgeYesterday: boolean;
}

/** The id of a reading that is not written down yet. */
export const PENDING_LOG_ID = '__pending__';

export function computeMilestones(input: MilestoneInput, today = localDate()): MilestoneState {
  const { child, logs } = input;
  const age = ageMonthsAt(child?.birthday);
  const byBook = new Map<string, AnalyticsLog[]>();
  for (const log of logs) addTo(byBook, log.book_id, log);
  const firsts = [...byBook.values()].map(([first]) => first);
  const ahead = firstDayAhead(today);
  const counted = logs.filter(({ read_at }) => read_at < ahead);
  const days = daysWith(counted);
  const streakDays = streakDaysOf(counted);

  const streak = streakSeries(streakDays, today);
  const reread = rereadSeries(byBook);
  const pending = logs.find(({ id }) => id === PENDING_LOG_ID);
  // In the order in which the child's badges are shown.
  const series: Record<Exclude<TieredKey, 'reread'>, MilestoneSeries> = {
    count: countSeries(logs),
    books: booksSeries(firsts),
    streak: streak.series,
    months: monthsSeries(days, today),
    plan: planSeries(input.plans, byBook),
  };
  const once: Record<OnceKey, OnceMilestone> = {
    first: firstBadge(logs),
    set: setBadge(input.setVolumes, input.setRefs, byBook),
    list: listBadge(input.lists, logs, pending),
    six: sixBadge(firsts, age),
    family: familyBadge(logs, input.members),
    english: englishBadge(firsts, input.shelfHasEnglish),
    solo: soloBadge(logs, age),
    genres: genresBadge(firsts),
    birthday: birthdayBadge(days, child?.birthday),
    relay: relayBadge(firsts, input.readBefore),
  };
  const all = [...Object.values(series), reread, ...Object.values(once)];
  const earned = all.flatMap((one) => one.earned);
  const monthAgo = addDays(today, -29);
  const yesterday = addDays(today, -1);
  return {
    earned: earned.sort((a, b) => byReadTime(a.log, b.log)),
    series: Object.values(series),
    reread,
    once: Object.values(once),
    longestStreak: streak.longest,
    currentStreak: streak.current,
    last30: logs.filter(({ read_at }) => read_at >= monthAgo && read_at.slice(0, 10) <= today)
      .length,
    firstDay: logs[0]?.read_at.slice(0, 10) ?? null,
    rhythm: rhythmOf(
      {
        days: [...days.keys()],
        streakDays: [...streakDays.keys()],
        current: streak.current,
        longest: streak.longest,
      },
      today,
    ),
    readYesterday: days.has(yesterday),
    canBridgeYesterday: !days.has(yesterday) && streakDays.has(addDays(today, -2)),
  };
}

/** The lists that somebody chose: the family's own, starred ones, and those the child follows. */
async function loadMilestoneLists(childId: string | null): Promise<MilestoneList[]> {
  if (!childId) return [];
  const lists = (await listBookLists()).filter(
    ({ kind, starred, followers }) =>
      kind === 'family' || starred || followers.some((follower) => follower.child_id === childId),
  );
  const items = await listItemsOfLists(
    lists.map(({ id }) => id),
    childId,
  );
  return lists.map(({ id, title }) => {
    const books = (items.get(id) ?? []).map(({ book_id, state }) => ({
      book_id,
      done: state === 'done',
    }));
    return { id, title, books };
  });
}

/**
 * Loaded once until the data changes, since the log tab, the reports and each check after a reading
 * ask for the same child.
 */
const loadStored = untilChange(async (childId: string | null) => {
  const [children, logs, plans, shelf, lists] = await Promise.all([
    listChildren(),
    listLogsForAnalytics(childId),
    childId ? listPlanHistory(childId) : [],
    homeShelf(),
    loadMilestoneLists(childId),
  ]);
  const child = children.find(({ id }) => id === childId) ?? null;
  const begun = new Set(
    logs.flatMap(({ kind, parent_id }) => (kind === 'volume' && parent_id ? parent_id : [])),
  );
  const older = olderSiblings(child, children).map(({ id }) => id);
  const [setVolumes, setRefs, readBefore] = await Promise.all([
    listSetVolumeIds([...begun]),
    listBookRefs([...begun]),
    older.length > 0 ? getFirstReads(older) : null,
  ]);
  const shelfHasEnglish = shelf.some(({ language }) => language === 'en');
  return { child, logs, plans, setVolumes, setRefs, readBefore, shelfHasEnglish, lists };
});

/** With no child, everybody's readings count together. */
export async function loadMilestoneInput(childId: string | null): Promise<MilestoneInput> {
  // The members are stored as a setting, and writing one doesn't count as a change of the data. So
  // they are loaded each time.
  const [stored, members] = await Promise.all([loadStored(childId), getCachedMembers()]);
  return { ...stored, members };
}

export const loadMilestones = async (childId: string | null): Promise<MilestoneState> =>
  computeMilestones(await loadMilestoneInput(childId));

/** The newest first. */
export const recentEarned = ({ earned }: MilestoneState, count = 3): EarnedBadge[] =>
  earned.slice(-count).reverse();

export async function loadStreakState(
  childId: string | null,
): Promise<{ canBridge: boolean; current: number }> {
  const { canBridgeYesterday, currentStreak } = await loadMilestones(childId);
  return { canBridge: canBridgeYesterday, current: currentStreak };
}
