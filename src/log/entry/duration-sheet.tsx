/*
 * Shows the duration form in a bottom sheet and keeps the last draft it told. That draft names the
 * action button and is handed over by the button or by the keyboard's "done". Each opening clears
 * the draft and mounts a new form, which then tells its own starting values.
 */
import { useState } from 'react';

import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { useStrings } from '@/ui/use-strings';

import { DurationForm } from './duration-form';
import { EMPTY_DRAFT, logActionLabel, type LogDraft } from './log-draft';

interface DurationSheetProps {
  visible: boolean;
  onSubmit: (draft: LogDraft) => void;
  onCancel: () => void;
  initialMinutes?: number | null;
  pickDay?: 'today' | 'yesterday';
}

/** Asks about one reading; the caller writes it down. */
export function DurationSheet(props: DurationSheetProps) {
  const { visible, onSubmit, onCancel, initialMinutes, pickDay } = props;
  const t = useStrings();
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  /** Counts the openings, since each one gets a new form. */
  const [turn, setTurn] = useState(0);
  useOnOpen(visible, () => {
    // Without this, the button would carry the previous reading's day until the new form has told
    // its draft.
    setDraft(EMPTY_DRAFT);
    setTurn(turn + 1);
  });
  // Does nothing once the sheet is no longer visible, so a late press can't submit the reading
  // again.
  const submit = () => visible && onSubmit(draft);
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      scroll
      avoidKeyboard
      action={{ label: logActionLabel(draft, t), icon: 'check', onPress: submit }}
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: onCancel }}
    >
      <DurationForm
        key={turn}
        onChange={setDraft}
        onSubmit={submit}
        initialMinutes={initialMinutes}
        pickDay={pickDay}
      />
    </BottomSheet>
  );
}
