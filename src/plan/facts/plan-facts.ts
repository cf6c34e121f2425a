import { type AccessRecord } from '@/api/access';
import { canUseAdvancedPlan, usesAdvancedPlan } from '@/api/current-child';
import { LIST_PER_WEEK_DEFAULT } from '@/lib/plan-lang';
import { type Goals } from '@/store/goals';
import { isLongOver, isPlanRead, plannedBookCount, readBookCount } from '@/store/plan-days';
import { STOCK_FIRST_BELOW } from '@/sync/shelf-count';

import { type PlanData } from './load-plan';

/** With fewer books on the shelf there is nothing to plan. */
export const BOOKS_TO_PLAN = STOCK_FIRST_BELOW;

export const listsPerWeek = ({ list_per_week }: Pick<Goals, 'list_per_week'>): number =>
  list_per_week ?? LIST_PER_WEEK_DEFAULT;

export interface PlanFacts {
  /** True when the child has the plan for reading alone, instead of one for the week. */
  solo: boolean;
  shelfCount: number | null;
  /** How many more books the shelf needs before anything can be planned. */
  needed: number;
  oldEnough: boolean;
  canPlan: boolean;
  /**
   * Whether the user may change the plans of the family's children. False for a child, even if it
   * may change its own plan (`canPlan`).
   */
  canEdit: boolean;
  read: number;
  planned: number;
  complete: boolean;
  ended: boolean;
  /** True when the plan ended more than a week ago. The tab then doesn't celebrate it any more. */
  longOver: boolean;
  finished: boolean;
  /** Days of the plan that are still to come. */
  spare: number;
}

export function planFacts(
  data: PlanData,
  { isChild, perms, childPerms, pending }: AccessRecord,
  liveCount: number | null,
): PlanFacts {
  const { child, goals, plan, days } = data;
  const solo = isChild || usesAdvancedPlan(goals.plan_style);
  const shelfCount = liveCount ?? data.shelfCount;
  const needed = shelfCount === null ? 0 : Math.max(0, BOOKS_TO_PLAN - shelfCount);
  const canEdit = perms.plan && !pending && !isChild;
  const read = readBookCount(days);
  const planned = plannedBookCount(days);
  const complete = isPlanRead(days);
  const ended = days.length > 0 && days.every(({ isPast }) => isPast);
  return {
    solo,
    shelfCount,
    needed,
    oldEnough: canUseAdvancedPlan(child?.birthday),
    // `access.hasChild` isn't enough: during the first sync, it is true a moment before `data` has
    // the child.
    canPlan: !!child && (isChild ? !!childPerms?.plan : perms.plan),
    canEdit,
    read,
    planned,
    complete,
    ended,
    longOver: isLongOver(days),
    finished: !!plan && (complete || ended),
    spare: days.filter(({ isPast, isToday }) => !isPast && !isToday).length,
  };
}
