import { type AccessRecord } from '@/api/access';
import { fetchMe } from '@/api/session';
import { type UiStrings } from '@/strings';
import { CapsuleGuideArrow } from '@/ui/capsule-guide-arrow';
import { openRoute } from '@/ui/open-route';
import { type PageActionSpec, usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { type ShelfFlags, type SubTab } from '../facts/facts';
import { type Selection } from '../selection/use-selection';
import { type Pane, usePanePosition } from './use-pane';

type ShelfAction = Omit<PageActionSpec, 'key'> & {
  /** Whether an arrow points at the capsule. */
  guided?: boolean;
};

/** Asks the service whether the waiting member has been approved by now. */
const askForApproval = (): void => void fetchMe().catch(() => {});

interface MainActionInput {
  t: UiStrings;
  access: AccessRecord;
  flags: ShelfFlags;
  createList: () => void;
  fillChild: () => void;
}

/** What the tab offers when nothing special is going on. */
export function mainAction(input: MainActionInput): ShelfAction {
  const { t, access, flags } = input;
  const guided = flags.guideArrow && !access.pending && !flags.createsList;
  const scan = { icon: 'scan', onPress: () => openRoute('/scan?mode=read'), guided } as const;
  if (access.pending) {
    return { label: t.capsule.actionPending, icon: 'hourglass', onPress: askForApproval };
  }
  if (flags.createsList) {
    // No other button on this page makes a list, so no open question may take its place.
    return { label: t.bookLists.newList, icon: 'plus', urgent: true, onPress: input.createList };
  }
  if (flags.fillsChild) {
    return { label: t.capsule.actionFillChild, icon: 'plus', onPress: input.fillChild, guided };
  }
  if (flags.inventoryAction) {
    const onPress = () => openRoute('/scan?mode=inventory');
    return { label: t.capsule.actionInventory, icon: 'inventory', onPress, guided };
  }
  const { actionScanRead, actionScanIdentify } = t.capsule;
  return { ...scan, label: access.canLog ? actionScanRead : actionScanIdentify };
}

interface ShelfActionInput {
  t: UiStrings;
  access: AccessRecord;
  subTab: SubTab;
  /** Whether the list shows the borrowed books, which can be given back. */
  returning: boolean;
  hasAway: boolean;
  selection: Selection;
  wishTidy: PageActionSpec | null;
  main: ShelfAction;
}

/** What can be done with the selected books. No open question may take its place in the capsule. */
function pickedAction(input: ShelfActionInput, picked: ReadonlySet<string>): ShelfAction {
  const { t, access, returning, selection } = input;
  const { actionBulkReturn, actionOffShelf } = t.awayBatch;
  const { canMerge, nameSet, takeOffPicked: onPress } = selection;
  const takeOff = actionOffShelf(picked.size);
  if (!access.isChild && !returning) {
    return {
      label: t.familySet.mergeAction,
      icon: 'set',
      dim: !canMerge,
      urgent: true,
      onPress: nameSet,
      dismiss: picked.size > 0 ? { label: takeOff, icon: 'delete', onPress } : null,
    };
  }
  if (picked.size === 0) {
    return { label: t.common.done, icon: 'check', urgent: true, onPress: selection.end };
  }
  return returning
    ? { label: actionBulkReturn, icon: 'newsstand', urgent: true, onPress }
    : { label: takeOff, icon: 'remove', urgent: true, onPress };
}

export function shelfAction(input: ShelfActionInput): ShelfAction {
  const { t, access, subTab, selection } = input;
  if (subTab === 'shelf' && selection.picked) return pickedAction(input, selection.picked);
  if (subTab === 'wish' && input.wishTidy) return input.wishTidy;
  if (access.perms.inventory && !access.pending) {
    const { actionScanBulkReturn, actionScanAway } = t.awayBatch;
    if (subTab === 'shelf' && input.returning) {
      const onPress = () => openRoute('/scan-away?reason=returned');
      return { label: actionScanBulkReturn, icon: 'scan', onPress };
    }
    if (subTab === 'away' && input.hasAway) {
      return { label: actionScanAway, icon: 'scan', onPress: () => openRoute('/scan-away') };
    }
  }
  return input.main;
}

interface ShelfPageActionProps {
  action: ShelfAction;
  pane: Pane;
  /** Whether the user is searching. The results stand where the arrow would, so it is left out. */
  searching: boolean;
}

/** On the first page, the capsule brings up the books. Over the books, it offers `action`. */
export function ShelfPageAction({ action, pane, searching }: ShelfPageActionProps) {
  const { home } = useStrings();
  const { guided = false, ...offered } = action;
  const down = usePanePosition(pane) === 0;
  usePageAction({
    key: 'shelf',
    ...(down ? { label: home.shelfTitle, icon: 'down', onPress: pane.raise } : offered),
  });
  return <CapsuleGuideArrow visible={guided && !down && !searching} />;
}
