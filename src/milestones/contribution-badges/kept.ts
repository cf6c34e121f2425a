import { parseJson } from '@/lib/json';
import { currentScopeEpoch, scopeEpoch } from '@/lib/scope';
import { kvGet, kvSet } from '@/store/kv';

/** An answer of the service, kept in memory and stored for the next start of the app. */
export interface Kept<T> {
  /** Never asks the service. */
  get: () => Promise<T | null>;
  /** Null forgets the answer. If the phone can't store it, it stays in memory. */
  set: (value: T | null) => Promise<void>;
}

export function keptAnswer<T extends object>(key: string): Kept<T> {
  let value: T | null = null;
  // Another member may sign in while the family's data stays on the phone. The sign-in then deletes
  // the stored answer about the former user, and the copy in memory has to go, too.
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
