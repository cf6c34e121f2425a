import { useEffect, useState, useSyncExternalStore } from 'react';

import {
  capsuleWillSplit,
  getCapsuleState,
  type Notice,
  noticePresenting,
  noticeSettled,
  subscribeCapsule,
} from '@/capsule';

import {
  CapsuleButton,
  CapsuleSplit,
  fitNotice,
  FloatingCapsule,
  LEAST_LABEL_SIZE,
  lineRoom,
  SegBadge,
  tapNoticeAway,
  useSeenNotice,
} from '../capsule';
import { useColumn } from '../use-column';
import { type SheetAction, type SheetDismiss } from './types';

const noticeNow = () => getCapsuleState().notice;

/**
 * The notice that has come while the sheet is open. One that was there before stays with the page's
 * capsule.
 */
export function useSheetNotice(active: boolean): Notice | null {
  const notice = useSyncExternalStore(subscribeCapsule, noticeNow, noticeNow);
  const [since, setSince] = useState({ active, earlier: notice?.id });
  if (since.active !== active) setSince({ active, earlier: notice?.id });
  return active && notice?.id !== since.earlier ? notice : null;
}

/**
 * The notice in one line, which is written smaller before it is cut. `said` is what the capsule has
 * typed to its end: once that is this line, the time begins for which the notice stays.
 */
export function useNoticeLine(
  notice: Notice | null,
  said: string | null,
  besideSegment: boolean,
): string | null {
  const { width } = useColumn();
  const line = notice
    ? fitNotice(notice.title, lineRoom(width, besideSegment), LEAST_LABEL_SIZE)
    : null;
  const id = notice?.id;
  useEffect(() => {
    if (id === undefined) return;
    noticePresenting(id);
    if (said === line) noticeSettled(id);
  }, [id, said, line]);
  return line;
}

/**
 * What the capsule's button is called, and what a tap on it does: it puts the notice away. A notice
 * that has only just come doesn't take the tap that was meant for the button's own `action`.
 */
export function useNoticeButton(
  notice: Notice | null,
  action: Pick<SheetAction, 'label' | 'disabled' | 'busy' | 'onPress'>,
) {
  const [seen, setSeen] = useSeenNotice(notice);
  const onPress = () => {
    if (!seen) {
      if (!action.disabled && !action.busy) action.onPress();
      return;
    }
    if (notice) tapNoticeAway();
    // The user may press at once what the notice has covered.
    setSeen(notice && noticeNow());
  };
  return { name: seen?.title ?? action.label, onPress };
}

interface SheetCapsuleProps {
  visible: boolean;
  tone: 'dark' | 'light';
  action: SheetAction;
  segment: SheetDismiss | null;
  notice: Notice | null;
  /** The sheet's own colour. */
  ring: string;
  /** No capsule comes after this one: it deletes its text and fades. */
  ends: boolean;
  onEnded: () => void;
}

/** Takes the place of the page's capsule while the sheet is open, and gives it back afterwards. */
export function SheetCapsule({
  visible,
  tone,
  action,
  segment,
  notice,
  ring,
  ends,
  onEnded,
}: SheetCapsuleProps) {
  const [said, setSaid] = useState<string | null>(null);
  const line = useNoticeLine(notice, said, true);
  const label = ends ? '' : (line ?? action.label);
  const isEmpty = ends && said === '';

  const button = useNoticeButton(notice, {
    ...action,
    onPress: () => visible && action.onPress(),
  });
  const offersSegment = !ends && (visible || capsuleWillSplit());
  return (
    <FloatingCapsule visible={!isEmpty} exit="fade" onHidden={onEnded}>
      <CapsuleSplit
        tone={tone}
        ready={said !== null}
        dismiss={
          segment && offersSegment
            ? { ...segment, onPress: () => visible && segment.onPress() }
            : null
        }
        mainBadge={
          action.badge &&
          !notice &&
          !ends && <SegBadge text={action.badge} ring={ring} muted={action.badgeMuted} />
        }
      >
        <CapsuleButton
          label={label}
          icon={notice ? `notice-${notice.tone}` : action.icon}
          tone={tone}
          disabled={!notice && action.disabled}
          busy={!notice && action.busy}
          {...button}
          onSettled={setSaid}
        />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}
