import { useEffect, useState } from 'react';

import { bookIdNow } from './former-ids';
import { onLocalBookRemapped } from './listeners';

/** Books that are ticked, or none while nothing is: a tick stays when a sync gives the book another id. */
export function usePickedBooks() {
  const [picked, setPicked] = useState<ReadonlySet<string> | null>(null);
  useEffect(
    () => onLocalBookRemapped(() => setPicked((was) => was && new Set([...was].map(bookIdNow)))),
    [],
  );
  return [picked, setPicked] as const;
}
