/*
 * Keeps the ids of the picked books in one nullable state: null means that tidying is off, a set,
 * even an empty one, that it is on. What gets removed is the overlap of that set with the shown
 * wishes that don't wait for an answer. Narrowing the search therefore lowers the count but
 * doesn't forget the picks it hides.
 */
import { toggled } from '@/lib/toggled';
import { useAction } from '@/lib/use-action';
import { type WishItem } from '@/store/wishlist';
import { usePickedBooks } from '@/sync/use-picked-books';
import { useBackButton } from '@/ui/use-back-button';
import { type PageActionSpec } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { removeWishesIfSure } from './wish-actions';
import { isAsked, isSettled } from './wishes';

/**
 * Handed out both when tidying begins and when all picks are cleared, so it must stay empty;
 * pickAll copies the set before it changes anything.
 */
const NONE: ReadonlySet<string> = new Set();

/** Removes many wishes at once. `shown` are the wishes that match the search. */
export function useTidy(shown: readonly WishItem[]) {
  const { wishlistPage: t, common } = useStrings();
  const [picks, setPicks] = usePickedBooks();
  const isOn = picks !== null;
  const end = () => setPicks(null);
  useBackButton(isOn, end);

  const pickable = shown.filter((item) => !isAsked(item));
  const picked = pickable.filter((item) => picks?.has(item.book_id));
  // After a no the picks stay as they are, and tidying goes on.
  const remove = useAction(async (live) => {
    if ((await removeWishesIfSure(picked)) && live()) end();
  });

  const settled = pickable.filter(isSettled);
  const pickAll = (items: readonly WishItem[], on: boolean) => {
    // Starting from a copy keeps picks that the search hides: with a and b picked and only b
    // shown, unpicking the shown ones leaves a.
    const next = new Set(picks);
    for (const { book_id } of items) {
      if (on) next.add(book_id);
      else next.delete(book_id);
    }
    setPicks(next);
  };
  // True for an empty list, which is why `every.all` also checks the length.
  const hasAll = (items: readonly WishItem[]) => items.every((item) => picks?.has(item.book_id));

  const action: PageActionSpec | null = isOn
    ? {
        key: 'wish-tidy',
        // Only this button removes the picked wishes, so an open question must not take its place
        // in the capsule.
        urgent: true,
        ...(picked.length > 0
          ? { label: t.tidyRemove(picked.length), icon: 'remove', onPress: remove.run }
          : { label: common.done, icon: 'check', onPress: end }),
      }
    : null;
  return {
    isOn,
    begin: () => setPicks(NONE),
    end,
    action,
    count: picked.length,
    isPicked: (item: WishItem) => !!picks?.has(item.book_id),
    // Leaves null as null, so a toggle can't switch tidying on.
    toggle: (item: WishItem) => setPicks((was) => was && toggled(was, item.book_id)),
    settled: {
      count: settled.length,
      all: hasAll(settled),
      pick: (on: boolean) => pickAll(settled, on),
    },
    every: {
      all: pickable.length > 0 && hasAll(pickable),
      // Turning this off also drops the picks hidden by the search, unlike `settled.pick(false)`.
      pick: (on: boolean) => (on ? pickAll(pickable, true) : setPicks(NONE)),
    },
  };
}

export type Tidy = ReturnType<typeof useTidy>;
