import { useEffect, useState } from 'react';

import { toggled } from '@/lib/toggled';
import { bookIdNow, onLocalBookRemapped } from '@/sync';

const NONE: ReadonlySet<string> = new Set();

/** Books that are ticked in a list; a tick stays when a sync gives the book another id. */
export function useMarks() {
  const [marked, setMarked] = useState(NONE);
  useEffect(
    () => onLocalBookRemapped(() => setMarked((was) => new Set([...was].map(bookIdNow)))),
    [],
  );
  return {
    marked,
    toggle: (id: string) => setMarked((was) => toggled(was, id)),
    mark: (ids: string[]) => setMarked(new Set(ids)),
    clear: () => setMarked(NONE),
  };
}
