import { type FamilyMember } from '@/api/family-members';
import { type EarnedBadge } from '@/milestones/badge';
import { homeShelf, homeShelfScores } from '@/milestones/home-shelf';
import { computeMilestones, loadMilestoneInput } from '@/milestones/milestones';
import { DEFAULT_WEEK_TARGET, soloPlanMinutes } from '@/milestones/week-progress';
import { type AbilityScores, type AnalyticsLog } from '@/store/analytics-logs';
import { type Child } from '@/store/children';
import { getGoalsForChild } from '@/store/goals';
import { getKnownBeforeIds } from '@/store/read-books';
import { type ShelfBook } from '@/store/shelf-books';

export interface MonthReportInput {
  child: Child | null;
  /** Oldest first. */
  logs: AnalyticsLog[];
  shelf: ShelfBook[];
  shelfScores: Map<string, AbilityScores>;
  /** Books that aren't new to the child, since it read them before the family used this app. */
  knownBefore: Set<string>;
  members: FamilyMember[];
  /** Readings a week. */
  weekTarget: number;
  /** The daily minutes that a child who reads alone aims for; null for a child that is read to. */
  dayMinutes: number | null;
  /** The oldest first. */
  earned: EarnedBadge[];
}

export async function loadMonthReportInput(childId: string | null): Promise<MonthReportInput> {
  const [milestones, shelf, shelfScores, knownBefore, goals, dayMinutes] = await Promise.all([
    loadMilestoneInput(childId),
    homeShelf(),
    homeShelfScores(),
    getKnownBeforeIds(),
    childId ? getGoalsForChild(childId) : null,
    soloPlanMinutes(childId),
  ]);
  return {
    child: milestones.child,
    logs: milestones.logs,
    members: milestones.members,
    shelf,
    shelfScores,
    knownBefore,
    weekTarget: goals?.times_per_week ?? DEFAULT_WEEK_TARGET,
    dayMinutes,
    earned: computeMilestones(milestones).earned,
  };
}
