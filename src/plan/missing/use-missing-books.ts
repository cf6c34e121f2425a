/*
 * Loads a list's missing books, keeps the user's choice among them and adds the chosen ones to the
 * wishlist. Each render works out `chosen` from the loaded books that can be wished for, less
 * those in `left`. The ticks, the button's number and `add` all rest on it, so they agree with
 * each other.
 */
import { useState } from 'react';

import { useMyAccess } from '@/api/access';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { toggled } from '@/lib/toggled';
import { useAction } from '@/lib/use-action';
import { type Load, useLoad } from '@/lib/use-load';
import { useOnOpen } from '@/lib/use-on-open';
import { canAddWish, type ListItem, listBookListItems } from '@/store/list-items';
import { addWishlist } from '@/store/wishlist';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { type SheetAction } from '@/ui/bottom-sheet';
import { openRoute } from '@/ui/open-route';
import { useStrings } from '@/ui/use-strings';

interface MissingBooksOptions {
  listId: string | null;
  childId: string | null;
  /** Called when the chosen books are on the wishlist. */
  onDone: () => void;
  /** Gets a function that opens another page. Call it once the sheet with the books has closed. */
  onLeave: (go: () => void) => void;
}

export interface MissingBooks {
  load: Load<ListItem[]>;
  items: ListItem[];
  checked: ReadonlySet<string>;
  toggle: (bookId: string) => void;
  scanIn: () => void;
  canScanIn: boolean;
  action: SheetAction;
}

/** The books of a list that are missing at home, and the user's choice of those to wish for. */
export function useMissingBooks(options: MissingBooksOptions): MissingBooks {
  const { listId, childId, onDone, onLeave } = options;
  const { bookLists: t } = useStrings();
  const canScanIn = useMyAccess().perms.inventory;
  // The load and the reset of the choice share this key, so both go by the same list and child.
  const of = listId ? `${listId} ${childId}` : '';
  const load = useLoad(async () => {
    const items = listId ? await listBookListItems(listId, childId) : [];
    return items.filter(({ state }) => state === 'missing');
  }, of);
  // Holds the books that the user has unticked, not the ticked ones. So every addable book starts
  // out chosen: with three addable and one in here, two are chosen.
  const [left, setLeft] = useState<ReadonlySet<string>>(new Set());
  useOnOpen(of, () => setLeft(new Set()));

  const items = load.data ?? [];
  const addable = items.filter(canAddWish);
  const chosen = addable.filter((item) => !left.has(item.book_id));

  const add = useAction(async (live) => {
    const guard = scopeGuard();
    // Adds one book after another. If an await here throws, the books before it have been added
    // already, and the message and `onDone` are skipped.
    for (const { book_id } of chosen) await guard(addWishlist(book_id, childId, 'list'));
    // Read after the waits instead of taken from the render, which may be old by then.
    const { bookLists, common } = currentStrings();
    notify(bookLists.wishedMany(chosen.length), {
      tone: 'success',
      detail: chosen.map(({ title }) => common.bookTitle(title)).join(common.listSep),
      route: '/wishlist',
    });
    // Not awaited, so the sheet can close without waiting for it.
    void sync();
    if (live()) onDone();
  });

  // `addable` is empty during the load too. Without this check, the button would say for a moment
  // that everything is wished for.
  const waits = load.data === undefined && !load.error;
  return {
    load,
    items,
    checked: new Set(chosen.map((item) => item.book_id)),
    toggle: (bookId) => setLeft((was) => toggled(was, bookId)),
    // Does nothing without the permission, whatever the caller shows.
    scanIn: () => canScanIn && onLeave(() => openRoute('/scan?mode=inventory')),
    canScanIn,
    action:
      addable.length > 0 || waits
        ? {
            label: t.missingAdd(chosen.length),
            icon: 'playlist',
            disabled: chosen.length === 0,
            busy: add.busy,
            onPress: add.run,
          }
        : {
            label: t.missingAllWished,
            icon: 'next',
            onPress: () => onLeave(() => openRoute('/wishlist')),
          },
  };
}
