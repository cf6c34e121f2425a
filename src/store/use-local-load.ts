import { useEffect } from 'react';

import { useHandler } from '@/lib/use-handler';
import { type Load, useLoad } from '@/lib/use-load';

import { subscribeLocalData } from './local-changes';

/** Loads the family's data, and again whenever something local has changed. */
export function useLocalLoad<T>(load: () => Promise<T>, key: string | number = ''): Load<T> {
  const loaded = useLoad(load, key);
  const reload = useHandler(loaded.reload);
  useEffect(() => subscribeLocalData(reload), [reload]);
  return loaded;
}
