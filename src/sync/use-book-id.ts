import { useEffect, useState } from 'react';

import { bookIdNow } from './former-ids';
import { onLocalBookRemapped } from './listeners';

/**
 * The present id of a book. A book that was made offline gets another id with the next sync, while
 * a page or sheet may still be open for it.
 */
export function useBookId<T extends string | null | undefined>(opened: T): T {
  const [renamed, setRenamed] = useState({ opened, id: bookIdNow(opened) });
  const id = renamed.opened === opened ? renamed.id : bookIdNow(opened);
  useEffect(
    () =>
      onLocalBookRemapped((pairs) => {
        const now = pairs.find(({ from }) => from === id)?.to;
        if (now) setRenamed({ opened, id: now as T });
      }),
    [opened, id],
  );
  return id;
}
