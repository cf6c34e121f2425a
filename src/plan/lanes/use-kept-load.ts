import { useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { type Load, useLoad } from '@/lib/use-load';

/**
 * Loads the data of one `key`, such as a child. A new `reloadKey` loads it again, while the old
 * data stays shown.
 */
export function useKeptLoad<T>(load: () => Promise<T>, key: string, reloadKey: unknown): Load<T> {
  const loaded = useLoad(load, key);
  const reload = useHandler(loaded.reload);
  const last = useRef(reloadKey);
  useEffect(() => {
    if (last.current !== reloadKey) reload();
    last.current = reloadKey;
  }, [reloadKey, reload]);
  return loaded;
}
