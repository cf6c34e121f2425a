import { useState } from 'react';

import { fetchRelatedBookIds, relatedQuery } from '@/api/related-books';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { createBookList } from '@/store/book-lists';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

/** Starts a list of the family's own; its books are chosen on its page. */
export function useNewList(onMade: () => void) {
  const [title, setTitle] = useState('');
  const name = title.trim();
  const create = useAction(async (live) => {
    if (!name) return;
    const id = await scopeGuard()(createBookList(name));
    void fetchRelatedBookIds(relatedQuery(name));
    notify(currentStrings().bookLists.createdToast(name), {
      tone: 'success',
      route: `/list/${id}`,
    });
    void sync();
    if (!live()) return;
    setTitle('');
    onMade();
  });
  return { title, setTitle, isEmpty: !name, create: create.run, busy: create.busy };
}

export type NewList = ReturnType<typeof useNewList>;
