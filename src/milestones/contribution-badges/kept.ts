import { parseJson } from '@/lib/json';
import { currentScopeEpoch, scopeEpoch } from '@/lib/scope';
import { kvGet, kvSet } from '@/store/kv';

/** One answer of the service for the family, in memory and for the next start. */
export interface Kept<T> {
  /** Never asks the service. */
  get: () => Promise<T | null>;
  /** Null forgets it. A phone that cannot keep it still has it in memory. */
  set: (value: T | null) => Promise<void>;
}

export function keptAnswer<T extends object>(key: string): Kept<T> {
  let value: T | null = null;
  // Another member may sign in where the family's data stays.
  scopeEpoch.subscribe(() => (value = null));
  return {
    async get() {
      if (value) return value;
      const epoch = currentScopeEpoch();
      const stored = parseJson(await kvGet(key).catch(() => null)) as T | null;
      if (epoch !== currentScopeEpoch()) return null;
      return (value ??= stored);
    },
    async set(next) {
      value = next;
      await kvSet(key, next ? JSON.stringify(next) : '').catch(() => undefined);
    },
  };
}
