import { type ReactElement, useState } from 'react';

import { type ListSummary } from '@/store/book-lists';

import { MissingBooksSheet } from '../missing/missing-books-sheet';

/** `open` shows the missing books of a list, in a `sheet` that the caller has to render. */
export function useMissingSheet(childId: string | null, onChanged: () => void) {
  const [list, setList] = useState<ListSummary | null>(null);
  const [visible, setVisible] = useState(false);
  const sheet: ReactElement = (
    <MissingBooksSheet
      visible={visible}
      listId={list?.id ?? null}
      listTitle={list?.title ?? ''}
      childId={childId}
      onClose={() => setVisible(false)}
      onClosed={() => setList(null)}
      onChanged={onChanged}
    />
  );
  return {
    sheet,
    open(of: ListSummary) {
      setList(of);
      setVisible(true);
    },
  };
}
