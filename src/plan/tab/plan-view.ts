import { type AccessRecord } from '@/api/access';

import { type PlanData } from './load-plan';
import { type PlanFacts } from './plan-facts';

interface Situation {
  data: PlanData;
  facts: PlanFacts;
  access: AccessRecord;
  /** The family has none; not only this phone. */
  noChild: boolean;
  awaitsSync: boolean;
  loading: boolean;
  generating: boolean;
}

type Main = 'noChild' | 'solo' | 'week' | 'needBooks' | 'noPlan';

/** What the plan tab shows. */
export interface PlanView {
  main: Main;
  /** Before there can be a plan, its kind has no name. */
  title: 'plain' | 'school' | 'weekly';
  canSwitch: boolean;
  /** The child is old enough for the plan for reading alone. */
  mayInvite: boolean;
  /** A picture of what is missing, once it is sure to be missing. */
  art: boolean;
  /** The capsule is the way to it. */
  arrow: boolean;
  lists: boolean;
}

function mainOf({ children, days }: PlanData, { solo, needed }: PlanFacts): Main {
  if (children.length === 0) return 'noChild';
  if (solo) return 'solo';
  if (days.length > 0) return 'week';
  return needed > 0 ? 'needBooks' : 'noPlan';
}

/** Null while a child may still appear. */
export function planView(now: Situation): PlanView | null {
  const { data, facts, access, noChild, awaitsSync, generating } = now;
  const main = mainOf(data, facts);
  // The first sync brings children a moment before they are read.
  const awaitsChild = awaitsSync || (access.hasChild && now.loading);
  if (main === 'noChild' && !access.pending && awaitsChild) return null;

  const isNamed = main !== 'noChild' && facts.needed === 0;
  const isKnown = !access.pending && !awaitsSync && access.hasChild && facts.shelfCount !== null;
  const mayMake = facts.canPlan && !generating;
  const missing: Partial<Record<Main, { art: boolean; mayMend: boolean }>> = {
    noChild: { art: noChild, mayMend: access.isManager },
    needBooks: { art: isKnown, mayMend: mayMake && access.perms.inventory },
    noPlan: { art: isKnown && !data.plan, mayMend: mayMake },
  };
  const { art = false, mayMend = false } = missing[main] ?? {};
  return {
    main,
    title: !isNamed ? 'plain' : facts.solo ? 'school' : 'weekly',
    canSwitch: isNamed && facts.canEdit,
    mayInvite: isNamed && facts.canEdit && facts.oldEnough && !facts.solo,
    art,
    arrow: art && mayMend,
    lists: main !== 'solo' && data.followed.length > 0,
  };
}
