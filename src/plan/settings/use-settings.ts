import { useRef, useState } from 'react';

import { type PlanState } from '../facts/use-plan';
import { type PlanData } from '../facts/load-plan';
import { useFollows } from './lists/use-follows';

export type SettingsView =
  'main' | 'pace' | 'minutes' | 'skip' | 'lang' | 'picks' | 'list' | 'newList' | 'missing';

interface SettingsOptions {
  plan: PlanState;
  solo: boolean;
  canPlan: boolean;
  /**
   * True while a plan is being made. When the settings close, a shape then flies from them into the
   * capsule.
   */
  generating: boolean;
  fly: () => void;
}

/** Sums up the settings that decide about the next books of a child that reads alone. */
export const fingerprint = ({ goals, blocked, followed, picks }: PlanData): string =>
  JSON.stringify([
    goals.focuses,
    goals.en_share,
    goals.lang_mix,
    goals.minutes_per_session,
    [...blocked].sort(),
    followed,
    picks.map(({ book_id }) => book_id),
  ]);

/** Differs from every fingerprint. */
const CHANGED = '';

/** Where the user is in the plan's settings. */
export function useSettings({ plan, solo, canPlan, generating, fly }: SettingsOptions) {
  const [open, setOpen] = useState(false);
  const [view, setView] = useState<SettingsView>('main');
  const [direct, setDirect] = useState(false);
  const [missingList, setMissingList] = useState<string | null>(null);
  const [openFor, setOpenFor] = useState<string | null>(null);
  const before = useRef<string | null>(null);
  const afterClosing = useRef<(() => void) | null>(null);
  const follows = useFollows(plan, solo);
  const { data } = plan;

  const childId = data?.child?.id ?? null;
  // The settings close when another child is chosen, who would get the changes, or when the user
  // may no longer plan.
  if (open && (openFor !== childId || !canPlan)) setOpen(false);

  const close = (then: (() => void) | null = null) => {
    afterClosing.current = then;
    follows.forgetReceipt();
    follows.closePanel();
    setOpen(false);
    if (generating) fly();
    else if (solo && data) {
      if (before.current !== null && before.current !== fingerprint(data)) plan.freshenCandidates();
      plan.reload();
    }
    before.current = null;
  };
  const show = (next: SettingsView) => {
    if (next !== 'list') follows.closePanel();
    setView(next);
  };

  /** Back to where the lists were opened from. */
  const leaveLists = () => (direct ? close() : show('main'));

  return {
    open,
    view,
    show,
    close,
    /** Closes the settings but doesn't load the tab: that follows once the new plan is made. */
    leave() {
      before.current = null;
      setOpen(false);
    },
    follows,
    missingList,
    openAt(first: 'main' | 'list', isDirect = false) {
      if (!data) return;
      before.current = fingerprint(data);
      afterClosing.current = null;
      follows.forgetReceipt();
      follows.begin();
      setDirect(first === 'list' && isDirect);
      setOpenFor(childId);
      setView(first);
      setOpen(true);
    },
    leaveLists,
    openLists() {
      follows.begin();
      show('list');
    },
    saveFollows: (leaves: boolean) =>
      follows.commit((changed) => {
        // `data` doesn't hold the new lists yet, so `close` would not notice the change.
        if (changed && before.current !== null) before.current = CHANGED;
        if (leaves) leaveLists();
      }),
    fillList(listId: string) {
      setMissingList(listId);
      show('missing');
    },
    /**
     * Goes back to the lists. If the user has come from the panel by way of the missing books, the
     * panel opens again.
     */
    backToLists() {
      const returns = view === 'missing';
      show('list');
      if (returns) follows.openPanel();
    },
    closed() {
      const then = afterClosing.current;
      afterClosing.current = null;
      then?.();
    },
  };
}

export type Settings = ReturnType<typeof useSettings>;
