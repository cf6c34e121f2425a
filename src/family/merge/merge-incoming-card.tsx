/*
 * Turns a merge request into an `AnswerCard`: the title names the other family, the lines sum up
 * both sides, theirs first, and the warning names the family that remains. It holds no state;
 * `busy` and both answers belong to the parent.
 */
import { type FamilyMerge } from '@/api/wire/family';
import { useStrings } from '@/ui/use-strings';

import { AnswerCard } from '../sheet/answer-card';
import { keptName } from './merge-sides';

interface MergeIncomingCardProps {
  merge: FamilyMerge;
  busy: boolean;
  onAccept: () => void;
  onDecline: () => void;
}

/** Another family asks to merge with this one. */
export function MergeIncomingCard({ merge, busy, onAccept, onDecline }: MergeIncomingCardProps) {
  const { familyPage: t } = useStrings();
  return (
    <AnswerCard
      title={t.mergeIncomingTitle(merge.theirs.name)}
      lines={[
        t.mergeSummaryLine(t.sideTheirs, merge.theirs),
        t.mergeSummaryLine(t.sideMine, merge.mine),
      ]}
      warning={t.mergeKeepLine(keptName(merge))}
      yes={t.mergeAccept}
      no={t.mergeDecline}
      busy={busy}
      onYes={onAccept}
      onNo={onDecline}
    />
  );
}
