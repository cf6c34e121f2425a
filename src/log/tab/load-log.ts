import { getMyAccess, canEditSignature } from '@/api/access';
import { type FamilyBadges } from '@/api/wire/contributions';
import { type InsightsEntry, loadEntry } from '@/insights/figures/entry';
import { loadWeekShare, type WeekShare } from '@/insights/figures/week-share';
import {
  latestReportFor,
  loadReportEntry,
  type MonthReportEntry,
} from '@/insights/month/announcement';
import { cachedBadges } from '@/milestones/contribution-badges/family-badges';
import { getCurrentChild } from '@/api/current-child';
import { type FamilyMember, getCachedMembers, getMyUserId } from '@/api/family-members';
import {
  computeMilestones,
  loadMilestoneInput,
  type MilestoneState,
} from '@/milestones/milestones';
import { type WeekProgress, weekProgress } from '@/milestones/week-progress';
import { type Child, listChildren } from '@/store/children';
import { listReadBefore, type ReadBeforeBook } from '@/store/read-books';
import {
  type ListedLog,
  listLogsPage,
  LOG_PAGE_SIZE,
  type ReadingMode,
} from '@/store/reading-logs';
import {
  getLogFigures,
  getStreakDays,
  getWeekBars,
  type LogFigures,
  type WeekBar,
} from '@/store/reading-stats';
import { refreshShelfCount } from '@/sync/shelf-count';

import {
  loadReminderPref,
  reminderTimeLabel,
  shouldAskReminder,
} from '../reminder/reading-reminder';

export type LogMode = ReadingMode | 'all';

/** All that the log tab shows of one child, loaded together. */
export interface LogData {
  children: readonly Child[];
  childId: string | null;
  child: Child | null;
  members: FamilyMember[];
  canEditReader: boolean;
  userId: string | null;

  figures: LogFigures;
  /** Whether there are readings together and alone, so that the user can choose between them. */
  hasModes: boolean;
  mode: LogMode;
  rows: ListedLog[];
  hasMore: boolean;

  streakDays: number;
  bars: WeekBar[];
  week: WeekProgress;
  milestones: MilestoneState | null;
  familyBadges: FamilyBadges | null;
  /** The picture to share of this week's books, or of last week's. */
  weekShare: WeekShare | null;
  insights: InsightsEntry | null;
  /** Last month's reports that were not opened on this phone yet. */
  reports: MonthReportEntry | null;
  latestReport: Awaited<ReturnType<typeof latestReportFor>>;
  /** The time to offer for a reminder; null if none is offered. */
  reminderOffer: string | null;
  readBefore: ReadBeforeBook[];
}

/** What the list shows already. Another load gets at least as many rows, to keep its length. */
interface ShownLog {
  childId: string | null;
  mode: LogMode;
  count: number;
}

interface LogRequest {
  /** Which readings the user wants to see. Has no effect while all are together, or all alone. */
  chosenMode: LogMode | null;
  shown: ShownLog | null;
}

/** Loads a part that the tab can do without: null if that fails. */
const optional = <T>(work: Promise<T>): Promise<T | null> =>
  work.catch((error) => {
    console.warn('[log]', error);
    return null;
  });

async function loadOffer(): Promise<string | null> {
  return (await shouldAskReminder()) ? reminderTimeLabel(await loadReminderPref()) : null;
}

async function loadRows(childId: string | null, mode: LogMode, shown: ShownLog | null) {
  const isSame = shown?.childId === childId && shown.mode === mode;
  const limit = Math.max(LOG_PAGE_SIZE, isSame ? shown.count : 0);
  const rows = await listLogsPage(childId, { mode, limit });
  return { rows, hasMore: rows.length >= limit };
}

export async function loadLog({ chosenMode, shown }: LogRequest): Promise<LogData> {
  const child = await getCurrentChild();
  const childId = child?.id ?? null;
  const [access, figures] = await Promise.all([getMyAccess(), getLogFigures(childId)]);
  const hasModes = figures.together > 0 && figures.solo > 0;
  const mode = hasModes ? (chosenMode ?? (access.isChild ? 'solo' : 'all')) : 'all';

  const [list, children, members, canEditReader, userId, streakDays, bars, week, extras] =
    await Promise.all([
      loadRows(childId, mode, shown),
      // Without a current child, there were no children a moment ago. If a sync brings the first
      // ones meanwhile, all of this is loaded again.
      child ? listChildren() : [],
      getCachedMembers(),
      canEditSignature(),
      getMyUserId(),
      getStreakDays(childId),
      getWeekBars(childId),
      weekProgress(childId),
      Promise.all([
        optional(loadMilestoneInput(childId)),
        optional(loadOffer()),
        optional(listReadBefore()),
        optional(cachedBadges()),
        optional(loadWeekShare(childId)),
        optional(loadEntry(childId)),
        optional(loadReportEntry()),
        childId ? optional(latestReportFor(childId)) : null,
      ]),
    ]);
  refreshShelfCount();
  const [milestoneInput, reminderOffer, readBefore, familyBadges, ...further] = extras;
  const [weekShare, insights, reports, latestReport] = further;
  return {
    children,
    childId,
    child,
    members,
    canEditReader,
    userId,
    figures,
    hasModes,
    mode,
    ...list,
    streakDays,
    bars,
    week,
    milestones: milestoneInput && computeMilestones(milestoneInput),
    familyBadges,
    weekShare,
    insights,
    reports,
    latestReport,
    reminderOffer,
    readBefore: readBefore ?? [],
  };
}
