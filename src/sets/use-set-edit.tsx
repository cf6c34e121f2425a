/*
 * Holds the edit mode of a set's page: marking books to take out, renaming the set and dissolving
 * it. Marks are collected while the mode is active and are acted on by commit alone. Dissolving,
 * or taking books out so that the set ends, calls onEnd if the page is still there.
 */
import { useState } from 'react';

import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { type FamilySetRow } from '@/store/family-sets';
import { PromptModal } from '@/ui/prompt-modal';
import { isSure } from '@/ui/questions';
import { useBackButton } from '@/ui/use-back-button';
import { useStrings } from '@/ui/use-strings';

import { useMarks } from '@/book/use-marks';
import { dissolve, rename, takeOut } from './change-set';

interface SetEditOptions {
  set: FamilySetRow;
  title: string;
  onEnd: () => void;
}

/**
 * Edits the set. Marked books leave it when the user taps "Done"; with any other way out they stay.
 * A new name is stored at once.
 */
export function useSetEdit({ set, title, onEnd }: SetEditOptions) {
  const { familySet: t } = useStrings();
  const [active, setActive] = useState(false);
  const [renaming, setRenaming] = useState(false);
  const { marked, toggle, clear } = useMarks();
  const named = { id: set.id, title };

  // Also serves the back button, so leaving that way drops the marks and removes nothing.
  const stop = () => {
    setActive(false);
    clear();
  };
  useBackButton(active, stop);

  const takeMarkedOut = useAction(async (live, bookIds: string[]) => {
    // The result tells whether the removal ended the set itself; otherwise the page stays open.
    const hasEnded = await takeOut(named, bookIds);
    if (hasEnded && live()) onEnd();
  });
  const end = useAction(async (live) => {
    const { dissolveAsk, dissolveBody: text, dissolveOk: label } = t;
    // Nothing has been changed up to this point, so declining the question leaves the set as it
    // was.
    if (!(await isSure({ title: dissolveAsk(title), text, label, kind: 'destructive' }))) return;
    await dissolve(named);
    if (live()) onEnd();
  });
  const changeName = useAction((_, typed: string, before: string) => rename(set.id, before, typed));

  return {
    active,
    start: () => setActive(true),
    stop,
    marked,
    toggle,
    commit() {
      // The mode ends before the removal has run, without waiting for it. With no marks, that is
      // all that happens.
      stop();
      if (marked.size > 0) takeMarkedOut.run([...marked]);
    },
    rename: () => setRenaming(true),
    dissolve: end.run,
    element: (
      <PromptModal
        visible={renaming}
        title={t.rename}
        placeholder={t.namePh}
        initialValue={set.title}
        maxLength={Limits.setTitle}
        onCancel={() => setRenaming(false)}
        onSubmit={(typed, before) => {
          // The prompt closes right away and the rename goes on behind it.
          setRenaming(false);
          changeName.run(typed, before);
        }}
      />
    ),
  };
}

export type SetEdit = ReturnType<typeof useSetEdit>;
