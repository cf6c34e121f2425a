/*
 * Loads what is stored about one child's reading and turns it into the figures of the insights.
 * `loadAnalyticsInput` does the asynchronous part; `computeReport` then works on its result alone,
 * so another range can be computed without loading again. The range becomes a window of days, the
 * logs are cut to it, and each card gets either the cut logs or the whole history, depending on
 * what it has to know. `InsightsReport` is derived from what `computeReport` returns, so a new
 * card shows up in the type by itself.
 */
import { type FamilyMember, getCachedMembers } from '@/api/family-members';
import { localDate } from '@/lib/day';
import { homeShelf, homeShelfScores } from '@/milestones/home-shelf';
import {
  type AbilityScores,
  type AnalyticsLog,
  listLogsForAnalytics,
} from '@/store/analytics-logs';
import { type Child, listChildren } from '@/store/children';
import { listPlanHistory, type PlanHistoryEntry } from '@/store/plans';
import { getKnownBeforeIds, getReadBeforeIds } from '@/store/read-books';
import { type ShelfBook } from '@/store/shelf-books';

import { abilityCard, genreCard, kidsShelf, mixCard, rereadCard, usageCard } from './content';
import { countByDay, inWindow, sum, windowOf } from './days';
import { GATE, type RangeKey } from './limits';
import { calendarOf, durationCard, planCard, timeCard } from './rhythm';
import { ageCard, reactionCard, readerCard, themeCard } from './taste';

/** All that the insights of one child are made of. */
export interface AnalyticsInput {
  child: Child | null;
  /** Oldest first. */
  logs: AnalyticsLog[];
  /** Most recently shelved first. */
  shelf: ShelfBook[];
  shelfScores: Map<string, AbilityScores>;
  /** Oldest first, also those that were replaced by a newer one. */
  plans: PlanHistoryEntry[];
  members: FamilyMember[];
  /**
   * Ids of books that count as read even without a log; `readIds` adds them to the logged ones.
   */
  readBefore: Set<string>;
  /** Those of `readBefore` that aren't new to the child. */
  knownBefore: Set<string>;
}

/**
 * Without a child id, the plans stay empty and `child` is null, while the logs are still asked for
 * with null.
 */
export async function loadAnalyticsInput(childId: string | null): Promise<AnalyticsInput> {
  // The names on the left must keep the order of the calls below, as the results are matched by
  // position. If one call fails, the whole load fails.
  const [children, logs, shelf, shelfScores, plans, readBefore, knownBefore, members] =
    await Promise.all([
      listChildren(),
      listLogsForAnalytics(childId),
      homeShelf(),
      homeShelfScores(),
      childId ? listPlanHistory(childId) : [],
      getReadBeforeIds(),
      getKnownBeforeIds(),
      getCachedMembers(),
    ]);
  const child = children.find(({ id }) => id === childId) ?? null;
  return { child, logs, shelf, shelfScores, plans, members, readBefore, knownBefore };
}

export const readIds = (logs: AnalyticsLog[], readBefore: Set<string>): Set<string> =>
  new Set([...logs.map(({ book_id }) => book_id), ...readBefore]);

/**
 * Goes by the whole history and no range, so it gives the same number as `unreadCount` in the
 * report.
 */
export const unreadCountOf = ({ logs, readBefore, shelf }: AnalyticsInput): number =>
  kidsShelf(shelf, readIds(logs, readBefore)).unread.length;

export type InsightsReport = NonNullable<ReturnType<typeof computeReport>>;

/** A card is null if there is too little data for it. */
export function computeReport(
  input: AnalyticsInput,
  range: RangeKey,
  _uiLang?: string,
  end: string = localDate(),
) {
  const { child, logs: all, shelf, shelfScores, plans, members, readBefore, knownBefore } = input;
  // Without a window the whole report is null, whereas a card with too little data is null on its
  // own.
  const window = windowOf(range, all, end);
  if (!window) return null;
  // The calendar, the plan and the ages get `all` instead, since they check the days against the
  // window themselves. The ages need it most: a book's first reading can only be found in the full
  // history.
  const logs = inWindow(all, window);
  // Taken from `all`, so that a book read before the window isn't unread in a short range.
  const read = readIds(all, readBefore);
  const kids = kidsShelf(shelf, read);
  return {
    window,
    rhythm: {
      calendar: calendarOf(countByDay(all), window),
      time: timeCard(logs),
      plan: planCard(plans, all, window),
      duration: durationCard(logs, end),
      reads: logs.length,
      minutes: sum(logs.map(({ duration_min }) => duration_min ?? 0)),
    },
    content: {
      abilities: abilityCard(logs, shelf, shelfScores, read, child),
      genres: genreCard(logs),
      mix: mixCard(logs, all, knownBefore),
      reread: rereadCard(logs),
      usage: usageCard(kids, child),
    },
    taste: {
      reactions: reactionCard(logs),
      themes: themeCard(logs),
      ages: ageCard(all, window, knownBefore),
      readers: readerCard(logs, members),
    },
    tasteUnlocked: all.filter(({ reaction }) => reaction).length >= GATE.tasteReactions,
    unreadCount: kids.unread.length,
  };
}
