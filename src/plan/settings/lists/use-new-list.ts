import { useState } from 'react';

import { useAction } from '@/lib/use-action';

import { startList } from '../../lists/new-list';

/** Starts a list of the family's own; its books are chosen on its page. */
export function useNewList(onMade: () => void) {
  const [title, setTitle] = useState('');
  const create = useAction(async (live) => {
    if (!(await startList(title)) || !live()) return;
    setTitle('');
    onMade();
  });
  return { title, setTitle, isEmpty: !title.trim(), create: create.run, busy: create.busy };
}

export type NewList = ReturnType<typeof useNewList>;
