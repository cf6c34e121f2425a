import { type AccessRecord } from '@/api/access';

import { type PlanData } from '../facts/load-plan';
import { type PlanFacts } from '../facts/plan-facts';

interface Situation {
  data: PlanData;
  facts: PlanFacts;
  access: AccessRecord;
  /** True when the family has no child, not while one may still be on its way to this phone. */
  noChild: boolean;
  awaitsSync: boolean;
  /** The capsule offers to do something. */
  hasAction: boolean;
}

type Main = 'noChild' | 'solo' | 'week' | 'needBooks' | 'noPlan';

/** What the plan tab shows. */
export interface PlanView {
  main: Main;
  /** The kind of plan, or plain while none can be made. */
  title: 'plain' | 'school' | 'weekly';
  canSwitch: boolean;
  /** Whether the tab may invite the user to the plan for reading alone. */
  mayInvite: boolean;
  /** A picture of what is missing, once it is sure to be missing. */
  art: boolean;
  /** An arrow to the capsule, if its button leads to what is missing. */
  arrow: boolean;
  lists: boolean;
}

function mainOf({ children, days }: PlanData, { solo, needed }: PlanFacts): Main {
  if (children.length === 0) return 'noChild';
  if (solo) return 'solo';
  if (days.length > 0) return 'week';
  return needed > 0 ? 'needBooks' : 'noPlan';
}

/** Whether a child, books or a plan are missing for sure, and not only still on their way. */
function isMissing(main: Main, { data, facts, access, noChild, awaitsSync }: Situation): boolean {
  const isKnown = !access.pending && !awaitsSync && access.hasChild && facts.shelfCount !== null;
  switch (main) {
    case 'noChild':
      return noChild;
    case 'needBooks':
      return isKnown;
    case 'noPlan':
      return isKnown && !data.plan;
    default:
      return false;
  }
}

/** Null while a child, or the books for a plan, may still be on their way. */
export function planView(now: Situation): PlanView | null {
  const { data, facts, access } = now;
  const main = mainOf(data, facts);
  // During the first sync, the app knows of a child a moment before the tab has loaded it. Until
  // then, the tab must not say that there is none.
  const awaitsChild = !access.pending && (now.awaitsSync || access.hasChild);
  if (main === 'noChild' && awaitsChild) return null;
  if (main === 'needBooks' && now.awaitsSync) return null;

  const isPossible = main !== 'noChild' && facts.needed === 0;
  const art = isMissing(main, now);
  return {
    main,
    title: !isPossible ? 'plain' : facts.solo ? 'school' : 'weekly',
    canSwitch: isPossible && facts.canEdit,
    mayInvite: isPossible && facts.canEdit && facts.oldEnough && !facts.solo,
    art,
    arrow: art && now.hasAction,
    lists: main !== 'solo' && data.followed.length > 0,
  };
}
