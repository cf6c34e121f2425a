import { useEffect, useState } from 'react';

import { bookIdNow } from './former-ids';
import { onLocalBookRemapped } from './listeners';

/**
 * The id under which this phone knows a book now: one made offline gets another with the next sync,
 * while a page or a sheet may still be open for it.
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
