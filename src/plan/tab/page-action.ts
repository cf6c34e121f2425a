/*
 * Chooses the capsule's button for the plan tab by going through the situations in a fixed order,
 * where the first match wins. An offer without a label means that there is nothing to do, and the
 * plan screen reads it that way too.
 */
import { type AccessRecord } from '@/api/access';
import { fetchMe } from '@/api/session';
import { type UiStrings } from '@/strings';
import { openRoute } from '@/ui/open-route';
import { type PageActionSpec } from '@/ui/use-page-action';

import { type PlanFacts } from '../facts/plan-facts';

interface PlanActionInput {
  t: UiStrings;
  access: AccessRecord;
  facts: PlanFacts | null;
  hasPlan: boolean;
  noChild: boolean;
  generating: boolean;
  openSettings: () => void;
}

/** What the plan tab offers to do. */
export function planAction(input: PlanActionInput): Omit<PageActionSpec, 'key'> {
  const { t, access, facts, hasPlan, noChild, generating, openSettings } = input;
  const nothing = { onPress: () => {} };
  // Comes before the check for a child, so that a member still waiting to be let in isn't told to
  // add one.
  if (access.pending) {
    const lookAgain = () => void fetchMe().catch(() => {});
    return { label: t.capsule.actionPending, icon: 'hourglass', onPress: lookAgain };
  }
  if (noChild) {
    if (!access.isManager) return nothing;
    const onPress = () => openRoute('/(tabs)/settings?addChild=1');
    return { label: t.capsule.actionAddChild, icon: 'plus', onPress };
  }
  // Also covers `facts` being null, as before the data has loaded.
  if (!facts?.canPlan || generating) return nothing;
  // Only this button opens all settings of the plan, so an open question must not take its place in
  // the capsule.
  const toSettings = { urgent: true, onPress: openSettings };
  if (facts.solo) {
    const { adjustCapsule: label } = t.planPage.school;
    return { label, icon: 'tune', ...toSettings };
  }
  // Reached only by the weekly plan, since the solo plan has returned above: it never asks for
  // more books here.
  if (facts.needed > 0) {
    if (!access.perms.inventory) return nothing;
    const onPress = () => openRoute('/scan?mode=inventory');
    return { label: t.capsule.actionNeedBooks, icon: 'scan', onPress };
  }
  const { actionPlan, actionPlanNew, actionPlanNext } = t.capsule;
  const label = !hasPlan ? actionPlanNew : facts.finished ? actionPlanNext : actionPlan;
  return { label, icon: 'refresh', ...toSettings };
}
