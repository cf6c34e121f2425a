/*
 * Holds the state behind a sheet that asks for a lender and hands back the sheet's body and
 * buttons. Either a listed lender is chosen or a new name is typed, and each clears the other.
 * Confirming turns whichever it is into an id and a name for onPick.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type TextInput } from 'react-native';

import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { ensureLender, type Lender, listLenders } from '@/store/lenders';
import { type SheetAction, type SheetDismiss } from '@/ui/bottom-sheet';
import { useStrings } from '@/ui/use-strings';

import { LenderList } from './lender-list';

/** Somebody that the family borrows books from. */
export type LenderPick = Pick<Lender, 'id' | 'name'>;

interface LenderPickerInput {
  /** Whether the sheet shows the picker. Each time it does, the picker begins afresh. */
  active: boolean;
  /**
   * Called once there is a lender with an id, so for a new name only after ensureLender has
   * succeeded.
   */
  onPick: (lender: LenderPick) => void;
  /** Offers to manage the lenders while none is chosen. */
  onManage?: (() => void) | null;
}

/** What a sheet needs to ask for a lender. */
export interface LenderPicker {
  body: ReactNode;
  action: SheetAction;
  dismiss: SheetDismiss | null;
  canConfirm: boolean;
}

/** Chooses one of the family's lenders, or names a new one. */
export function useLenderPicker({ active, onPick, onManage }: LenderPickerInput): LenderPicker {
  const t = useStrings();
  const field = useRef<TextInput>(null);
  const [lenders, setLenders] = useState<Lender[]>([]);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [name, setName] = useState('');
  // Counts every change of active, on opening and on closing. As the list's key it makes React
  // build the list anew.
  const [opening, setOpening] = useState({ active, times: 0 });
  // Set during drawing, not in an effect, so the previous choice is never shown for a moment.
  // Storing the new active value in the same step keeps this from looping.
  if (active !== opening.active) {
    setOpening({ active, times: opening.times + 1 });
    setChosenId(null);
    setName('');
  }

  useEffect(() => {
    if (!active) return;
    let current = true;
    // A failed load counts as an empty list, which still leaves the field for a new name. An
    // answer that comes after closing is dropped.
    void listLenders()
      .catch(() => [])
      .then((all) => current && setLenders(all));
    return () => {
      current = false;
    };
  }, [active]);

  const typed = name.trim();
  const canConfirm = chosenId !== null || typed !== '';
  // The field's done key gets here even while the OK button is disabled, so having neither a
  // choice nor a name must simply do nothing.
  const confirm = useAction(async () => {
    const chosen = lenders.find(({ id }) => id === chosenId);
    const pick = chosen ?? (typed ? await scopeGuard()(ensureLender(typed)) : null);
    if (pick) onPick({ id: pick.id, name: pick.name });
  });

  // As soon as something is chosen or typed, OK takes the place of managing.
  const manages = onManage && lenders.length > 0 && !canConfirm;
  return {
    canConfirm,
    body: (
      <LenderList
        key={opening.times}
        lenders={lenders}
        chosenId={chosenId}
        onChoose={(id) => {
          // A second tap on the chosen lender takes the choice back.
          setChosenId(id === chosenId ? null : id);
          setName('');
        }}
        field={field}
        name={name}
        onName={(next) => {
          setName(next);
          // Spaces alone don't count as a name and leave the choice as it is.
          if (next.trim()) setChosenId(null);
        }}
        onDone={confirm.run}
      />
    ),
    action: manages
      ? { label: t.lenderManage, icon: 'tune', onPress: onManage }
      : {
          label: t.common.ok,
          icon: 'check',
          onPress: confirm.run,
          disabled: !canConfirm,
          busy: confirm.busy,
        },
    dismiss: manages
      ? { label: t.lenderNew, icon: 'plus', onPress: () => field.current?.focus() }
      : null,
  };
}
