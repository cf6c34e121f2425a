import { type AccessRecord } from '@/api/access';
import { fetchMe } from '@/api/session';
import { type UiStrings } from '@/strings';
import { openRoute } from '@/ui/open-route';
import { type PageActionSpec } from '@/ui/use-page-action';

interface LogActionInput {
  t: UiStrings;
  access: AccessRecord;
  noChild: boolean;
  /** So few books are on the shelf that stocking it comes first. */
  stocksFirst: boolean;
  logByHand: () => void;
}

export const logsByHand = ({ isChild, childPerms }: AccessRecord): boolean =>
  isChild && !!childPerms?.manualLog;

/** What the log tab offers to do. */
export function logAction(input: LogActionInput): Omit<PageActionSpec, 'key'> {
  const { t, access, noChild, stocksFirst, logByHand } = input;
  const nothing = { onPress: () => {} };
  if (access.pending) {
    const lookAgain = () => void fetchMe().catch(() => {});
    return { label: t.capsule.actionPending, icon: 'hourglass', onPress: lookAgain };
  }
  if (noChild) {
    if (!access.isManager) return nothing;
    const onPress = () => openRoute('/(tabs)/settings?addChild=1');
    return { label: t.capsule.actionAddChild, icon: 'plus', onPress };
  }
  if (logsByHand(access))
    // No other button logs by hand, so no open question may take its place.
    return { label: t.logsPage.manualAction, icon: 'plus', urgent: true, onPress: logByHand };
  if (stocksFirst) {
    const onPress = () => openRoute('/scan?mode=inventory');
    return { label: t.capsule.actionInventory, icon: 'inventory', onPress };
  }
  if (!access.canLog || access.isChild) return nothing;
  const onPress = () => openRoute('/scan?mode=checkin');
  return { label: t.capsule.actionCheckin, icon: 'scan', onPress };
}
