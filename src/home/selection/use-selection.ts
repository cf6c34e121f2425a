import { useState } from 'react';

import { toggled } from '@/lib/toggled';
import { useAction } from '@/lib/use-action';
import { feelMediumImpact, feelSelection } from '@/platform/haptics';
import { type AwayReason } from '@/store/away';
import { useOptionSheet } from '@/ui/option-sheet';
import { useStrings } from '@/ui/use-strings';

import { type ShelfContent } from '../facts/fold';
import { type ShelfList } from '../list/use-shelf-list';
import { borrowedIds, mergeBooks, mergeIntoSet, mergeTargets, offShelfIds, takeOff } from './batch';
import { type JoinTarget } from './set-name-sheet';

interface SelectionInput {
  /** The ids of the selected books; null unless the user is selecting some. */
  picked: ReadonlySet<string> | null;
  setPicked: (picked: ReadonlySet<string> | null) => void;
  list: ShelfList;
  content: ShelfContent;
  canPick: boolean;
  blurSearch: () => void;
}

/** Picking books of the shelf, to group them as a set or to take them off. */
export function useSelection(input: SelectionInput) {
  const { picked, setPicked, list, content, canPick, blurSearch } = input;
  const t = useStrings();
  const options = useOptionSheet();
  const [naming, setNaming] = useState(false);

  const items = picked ? list.displayed.filter(({ id }) => picked.has(id)) : [];
  const books = mergeBooks(items, list.shelf);
  const allPicked =
    picked !== null && list.filtered.length > 0 && list.filtered.every(({ id }) => picked.has(id));

  const end = () => setPicked(null);
  const start = (ids: string[]) => {
    blurSearch();
    setPicked(new Set(ids));
  };
  const toggle = (id: string) => setPicked(toggled(picked, id));
  const toggleAll = () => {
    const next = new Set(picked);
    for (const { id } of list.filtered) {
      if (allPicked) next.delete(id);
      else next.add(id);
    }
    setPicked(next);
  };

  const merge = useAction(async (live, title: string, target: JoinTarget | null) => {
    setNaming(false);
    if (books.length > 0) await mergeIntoSet({ books, title, target }, content, t);
    if (live()) end();
  });
  const takeAway = useAction(async (live, ids: string[], reason: AwayReason) => {
    await takeOff(ids, reason, t);
    if (live()) end();
  });

  /** Asks why the picked books leave. The answer is about them, even if the list changes. */
  const askWhy = () => {
    const ids = offShelfIds(items, list.shelf);
    const reason = (label: string, hint: string, why: AwayReason) => ({
      label,
      hint,
      chevron: false,
      onPress: () => takeAway.run(ids, why),
    });
    options.show({
      title: t.awayBatch.offShelfTitle(items.length),
      groups: [
        {
          options: [
            reason(t.awayReasonReturned, t.awayReasonReturnedHint, 'returned'),
            reason(t.awayReasonGiven, t.awayReasonGivenHint, 'given'),
            reason(t.awayReasonLost, t.awayReasonLostHint, 'lost'),
          ],
          footnote: t.awayAskBody,
        },
      ],
    });
  };
  const takeOffPicked = () => {
    if (list.filter !== 'borrowed') return items.length > 0 ? askWhy() : end();
    // In the list of borrowed books, books are picked to go back, so there is no need to ask why.
    const back = borrowedIds(items, list.shelf);
    if (back.length > 0) takeAway.run(back, 'returned');
    else end();
  };

  return {
    picked,
    allPicked,
    books,
    end,
    toggle,
    toggleAll,
    takeOffPicked,
    canMerge: books.length > 1,
    /** A long press picks the book; from then on, taps pick books, too. */
    pick(id: string) {
      if (!canPick) return;
      if (picked) return toggle(id);
      feelMediumImpact();
      start([id]);
    },
    startEmpty() {
      feelSelection();
      start([]);
    },
    nameSet() {
      feelSelection();
      setNaming(true);
    },
    optionSheet: options.element,
    nameSheet: {
      visible: naming,
      books,
      targets: naming && picked ? mergeTargets(books, picked, list.shelf, content) : [],
      onCreate: (title: string) => merge.run(title, null),
      onJoin: (target: JoinTarget) => merge.run(target.title, target),
      onClose: () => setNaming(false),
    },
  };
}

export type Selection = ReturnType<typeof useSelection>;
