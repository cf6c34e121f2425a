import { useEffect, useRef } from 'react';

import { useHandler } from '@/lib/use-handler';
import { type Load, useLoad } from '@/lib/use-load';

/** Loads for one subject, and again with each new `reloadKey` while what is known stays shown. */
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
