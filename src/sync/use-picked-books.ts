import { useEffect, useState } from 'react';

import { bookIdNow } from './former-ids';
import { onLocalBookRemapped } from './listeners';

/**
 * The ids of the books that are ticked; null while the user isn't choosing any. A book stays ticked
 * when a sync gives it another id.
 */
export function usePickedBooks() {
  const [picked, setPicked] = useState<ReadonlySet<string> | null>(null);
  useEffect(
    () => onLocalBookRemapped(() => setPicked((was) => was && new Set([...was].map(bookIdNow)))),
    [],
  );
  return [picked, setPicked] as const;
}
