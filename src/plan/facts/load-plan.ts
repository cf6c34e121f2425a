import { type AccessRecord, getMyAccess } from '@/api/access';
import { getCurrentChildId } from '@/api/current-child';
import { type ContentTag } from '@/constants/content-notes';
import { SCHOOL_GOAL_LEGACY_LIST } from '@/constants/goals';
import { type ListSummary, listBookLists } from '@/store/book-lists';
import { type Child, listChildren } from '@/store/children';
import { changeGoals, DEFAULT_GOALS, getGoalsForChild, type Goals } from '@/store/goals';
import { kvGet, kvSet } from '@/store/kv';
import { listFollowedListIds, migrateLegacyFollows } from '@/store/list-follows';
import { datePlanDays, type PlanDay } from '@/store/plan-days';
import { listPlanPicks, type PickedBook } from '@/store/plan-picks';
import { getLatestPlan, type StoredPlan } from '@/store/plans';
import { getLastWeekLogCount } from '@/store/reading-stats';
import { setsWithin } from '@/store/sets';
import { countShelfBooks, isContentKnown } from '@/store/shelf';
import { sync } from '@/sync';

import { blockedTags, getContentPrefs } from '../content/content-prefs';

/** What the plan tab shows for one child. */
export interface PlanData {
  children: readonly Child[];
  child: Child | null;
  goals: Goals;
  /** Content that the plan leaves out. */
  blocked: ReadonlySet<ContentTag>;
  /** Whether the content of any book at home is known. If not, there is nothing to leave out. */
  contentKnown: boolean;
  picks: PickedBook[];
  /** Lists that the child follows, in their order. */
  followed: string[];
  /**
   * True when the child's old focus on a school list has become a followed list, and the user
   * hasn't confirmed the notice about it yet.
   */
  merged: boolean;
  lists: ListSummary[];
  shelfCount: number | null;
  lastWeek: number | null;
  plan: StoredPlan | null;
  days: PlanDay[];
  /** The week's books, and the sets whose volumes at home are all among these books. */
  planned: ReadonlySet<string>;
}

export const mergedKey = (childId: string) => `list_goal_merged:${childId}`;

const orElse = <T>(work: Promise<T>, otherwise: T): Promise<T> =>
  work.catch((error) => {
    console.warn('[plan]', error);
    return otherwise;
  });

/**
 * Brings old goals into their new form. Only members who may plan do this: the service would undo
 * the change of anybody else, and the next sync would begin it all again.
 */
async function moveOldGoals(childId: string, { perms, pending }: AccessRecord): Promise<void> {
  if (!perms.plan || pending) return;
  await orElse(migrateLegacyFollows(), undefined);
  const goals = await getGoalsForChild(childId);
  if (!goals?.focuses.includes(SCHOOL_GOAL_LEGACY_LIST)) return;
  const focuses = goals.focuses.filter((focus) => focus !== SCHOOL_GOAL_LEGACY_LIST);
  await changeGoals(childId, { focuses });
  await kvSet(mergedKey(childId), '1').catch(() => undefined);
  void sync();
}

const goalsOf = (stored: Goals | null): Goals => {
  if (!stored) return DEFAULT_GOALS;
  const { focuses, times_per_week, minutes_per_session, en_share } = stored;
  const { lang_mix, plan_style, list_id, list_per_week } = stored;
  return {
    focuses,
    times_per_week,
    minutes_per_session,
    en_share,
    lang_mix,
    plan_style,
    list_id,
    list_per_week,
  };
};

export async function loadPlan(): Promise<PlanData> {
  const [children, childId, access] = await Promise.all([
    listChildren(),
    getCurrentChildId(),
    getMyAccess(),
  ]);
  const child = children.find(({ id }) => id === childId) ?? null;
  if (child) await moveOldGoals(child.id, access);
  const [prefs, contentKnown, lists, shelfCount, own] = await Promise.all([
    getContentPrefs(child?.id),
    isContentKnown(),
    orElse(listBookLists(), []),
    orElse<number | null>(countShelfBooks(), null),
    child && loadChild(child.id),
  ]);
  return {
    children,
    child,
    blocked: blockedTags(prefs),
    contentKnown,
    lists,
    shelfCount,
    ...(own ?? NO_CHILD),
  };
}

type OfChild = Omit<
  PlanData,
  'children' | 'child' | 'blocked' | 'contentKnown' | 'lists' | 'shelfCount'
>;

const NO_CHILD: OfChild = {
  goals: DEFAULT_GOALS,
  picks: [],
  followed: [],
  merged: false,
  lastWeek: null,
  plan: null,
  days: [],
  planned: new Set(),
};

async function loadChild(childId: string): Promise<OfChild> {
  const [goals, picks, followed, merged, lastWeek, plan] = await Promise.all([
    getGoalsForChild(childId),
    listPlanPicks(childId),
    listFollowedListIds(childId),
    kvGet(mergedKey(childId)).catch(() => null),
    orElse<number | null>(getLastWeekLogCount(childId), null),
    getLatestPlan(childId),
  ]);
  const days = plan ? await datePlanDays(plan, childId) : [];
  const ids = days.flatMap(({ books }) => books.map(({ book_id }) => book_id));
  return {
    goals: goalsOf(goals),
    picks,
    followed,
    merged: merged === '1',
    lastWeek,
    plan,
    days,
    planned: new Set([...ids, ...(await setsWithin(ids))]),
  };
}
