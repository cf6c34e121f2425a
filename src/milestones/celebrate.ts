import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { diffDays, weekStartDate } from '@/lib/day';
import { quietly } from '@/lib/in-background';
import { scopeGuard } from '@/lib/scope';
import { getBook } from '@/store/books';
import { type Child, countChildren, listChildren } from '@/store/children';
import {
  datePlanDays,
  isLongOver,
  isPlanRead,
  plannedBookCount,
  readBookCount,
} from '@/store/plan-days';
import { getLatestPlan } from '@/store/plans';
import { getFinishedBookStats, getWeekBookIds, getWeekMinutes } from '@/store/reading-stats';
import { currentStrings } from '@/strings';

import { celebratedKeys, lastCelebrated, rememberCelebrated, showCelebration } from './celebration';
import { planTheme } from './plan-texts';
import { checkMilestones } from './settling';
import { soloPlanMinutes, weekProgress } from './week-progress';

const whoOf = (child: Child | undefined) => ({
  childName: child?.name ?? null,
  childAvatar: child?.avatar_url ?? null,
  childBirthday: child?.birthday ?? null,
});

/** How far a child has come with its plan and its week. */
async function collect(childId: string | null) {
  const [latest, soloMinutes, weekBookIds, week, weekMinutes, children] = await Promise.all([
    getLatestPlan(childId),
    soloPlanMinutes(childId),
    getWeekBookIds(childId),
    weekProgress(childId),
    getWeekMinutes(childId),
    listChildren(),
  ]);
  // A child who reads alone has a goal in minutes. Its plan is an offer, not a task, so finishing
  // it is not celebrated.
  const isSolo = soloMinutes !== null;
  // Without a child, the newest plan may belong to a child whose profile has been deleted.
  const plan = isSolo || latest?.child_id !== childId ? null : latest;
  const days = plan ? await datePlanDays(plan, childId) : [];
  return {
    soloPlanId: isSolo ? (latest?.id ?? null) : null,
    planId: plan?.id ?? null,
    poster: {
      book: null,
      themeText: (plan && planTheme(plan.plan, currentStrings())) || null,
      ...whoOf(children.find(({ id }) => id === childId)),
      days,
      weekBookIds,
      planDone: readBookCount(days),
      planTotal: plannedBookCount(days),
      weekDone: week.done,
      weekTarget: week.target,
      weekUnit: week.unit,
      weekMinutes,
    },
  };
}

async function celebrateWhatIsReached(childId: string | null): Promise<void> {
  const step = scopeGuard();
  if (isGuestNow() || !(await step(getToken()))) return;
  const keys = celebratedKeys(childId);
  const [{ soloPlanId, planId, poster }, lastPlan, lastWeek] = await step(
    Promise.all([collect(childId), lastCelebrated(keys.plan), lastCelebrated(keys.week)]),
  );
  // `childId` is null while the phone knows of no child, and all readings are added up. If a sync
  // has brought children meanwhile, the sum belongs to none of them, so no poster is shown.
  if (!childId && (await step(countChildren())) > 0) return;
  // The plan of a child who reads alone is noted as celebrated. Otherwise its poster would come for
  // books that are read already, as soon as the parents switch the child to reading together.
  if (soloPlanId && lastPlan() !== soloPlanId)
    await step(rememberCelebrated(keys.plan, soloPlanId));

  const monday = weekStartDate();
  const { days, weekDone, weekTarget } = poster;
  const planReached = isPlanRead(days) && !isLongOver(days) && lastPlan() !== planId;
  const weekReached = weekTarget > 0 && weekDone >= weekTarget && lastWeek() !== monday;
  if (!planReached && !weekReached) return;
  showCelebration({
    ...poster,
    kind: planReached && weekReached ? 'both' : planReached ? 'plan' : 'week',
    confetti: true,
    dedupe: { childId, planId: planReached ? planId : null, week: weekReached ? monday : null },
  });
}

/** Shows a poster if the child's plan or weekly goal is complete and hasn't been celebrated yet. */
export const checkCelebration = (childId: string | null): Promise<void> =>
  quietly('milestones', celebrateWhatIsReached(childId));

/** Shows a poster that the user has asked for, even if it was shown before. */
export async function openCelebration(
  childId: string | null,
  kind: 'plan' | 'week' | 'both' = 'plan',
): Promise<void> {
  const { poster } = await scopeGuard()(collect(childId));
  showCelebration({ ...poster, kind, confetti: false, dedupe: null });
}

/**
 * Shows the poster of a finished book, and returns whether there was one to show. `force` shows it
 * again.
 */
export async function celebrateFinishedBook(
  bookId: string,
  childId: string | null,
  { force = false } = {},
): Promise<boolean> {
  const step = scopeGuard();
  const last = await step(lastCelebrated(celebratedKeys(childId).book(bookId)));
  if (!force && last()) return false;
  const [book, stats, children] = await step(
    Promise.all([getBook(bookId), getFinishedBookStats(bookId, childId), listChildren()]),
  );
  if (!book) return false;
  const { started_at, finished_at, finished_this_year } = stats;
  const days = started_at && finished_at ? diffDays(started_at, finished_at) + 1 : 1;
  showCelebration({
    kind: 'book',
    book: {
      book_id: bookId,
      title: book.title,
      author: book.author,
      cover_url: book.cover_url,
      pages: book.pages || null,
      started_at,
      finished_at,
      days: Math.max(1, days),
      finished_this_year: Math.max(1, finished_this_year),
    },
    themeText: null,
    ...whoOf(children.find(({ id }) => id === childId)),
    days: [],
    weekBookIds: [],
    planDone: 0,
    planTotal: 0,
    weekDone: 0,
    weekTarget: 0,
    weekUnit: 'times',
    weekMinutes: 0,
    confetti: true,
    dedupe: { childId, planId: null, week: null, bookId },
  });
  return true;
}

export interface Celebrating {
  /**
   * The finished book gets a poster of its own. Those of the plan and the week come once it has
   * closed.
   */
  hasPoster?: boolean;
  /** False where the badges were shown already, or where the next page shows them. */
  withBadges?: boolean;
}

/** Called after a reading was saved: shows what the reading has completed or earned. */
export async function celebrateReading(
  childId: string | null,
  { hasPoster = false, withBadges = true }: Celebrating = {},
): Promise<void> {
  if (!hasPoster) await checkCelebration(childId);
  if (withBadges) await checkMilestones(childId);
}
