import { useEffect, useRef, useState } from 'react';

import { notify } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { inTurn } from '@/lib/in-turn';
import { currentScopeEpoch } from '@/lib/scope';
import { useLatest } from '@/lib/use-latest';
import { type ListSummary } from '@/store/book-lists';
import { type PickableBook } from '@/store/book-picker';
import {
  addBookToList,
  addSetToList,
  listIdsContainingBook,
  removeBookFromList,
} from '@/store/list-items';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { bookIdNow } from '@/sync/former-ids';

import { tellRemoved } from './list-actions';

/** What has changed since the picker opened; a book put in and taken out again doesn't count. */
function pickTally() {
  const added = new Map<string, string>();
  const removed = new Map<string, string>();
  const note =
    (to: Map<string, string>, undoes: Map<string, string>) => (id: string, title: string) => {
      if (!undoes.delete(id)) to.set(id, title);
    };
  return { added, removed, add: note(added, removed), remove: note(removed, added) };
}

/** Shows notices about the books that were put on the list or taken off, and sends the changes. */
function tellPicked(list: ListSummary, { added, removed }: ReturnType<typeof pickTally>) {
  if (added.size > 0) {
    const { bookLists: t } = currentStrings();
    notify(t.pickDone(list.title, added.size), {
      tone: 'success',
      detail: t.pickDoneDetail([...added.values()]),
      route: `/list/${list.id}`,
    });
  }
  if (removed.size > 0) tellRemoved(list, [...removed.values()]);
  void sync();
}

/** Lets the user fill a list of the family's own. The taps are stored one after the other. */
export function usePicking(list: ListSummary | null) {
  const [visible, setVisible] = useState(false);
  const [inOrder] = useState(inTurn);
  const tally = useRef<ReturnType<typeof pickTally> | null>(null);

  const close = () => {
    setVisible(false);
    // The last taps may not be written yet. The notices wait for them.
    void inOrder(async () => {
      const picked = tally.current;
      tally.current = null;
      if (picked && list) tellPicked(list, picked);
    });
  };
  const onLeave = useLatest(close);
  useEffect(() => () => void (tally.current && onLeave.current()), [onLeave]);

  const write = (task: (listId: string) => Promise<void>) => {
    const epoch = currentScopeEpoch();
    inOrder(async () => {
      if (list && epoch === currentScopeEpoch()) await task(list.id);
    }).catch(failureSlot.call);
  };
  return {
    visible,
    open() {
      tally.current = pickTally();
      setVisible(true);
    },
    close,
    toggle: (book: PickableBook) =>
      write(async (listId) => {
        const id = bookIdNow(book.id);
        if ((await listIdsContainingBook(id)).has(listId)) {
          await removeBookFromList(listId, id);
          tally.current?.remove(id, book.title);
        } else if (await addBookToList(listId, id)) {
          tally.current?.add(id, book.title);
        }
      }),
    addSet: (book: PickableBook) =>
      write(async (listId) => {
        if (!book.parent_id) return;
        const setId = bookIdNow(book.parent_id);
        const { added } = await addSetToList(listId, setId);
        if (added && book.set_title) tally.current?.add(setId, book.set_title);
      }),
  };
}
