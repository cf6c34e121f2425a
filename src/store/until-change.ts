import { localDate } from '@/lib/day';

import { localDataRev } from './db';

/**
 * Loads once for each set of arguments, and again after a local change or on another day. All
 * callers get the same object, so none of them may change it.
 */
export function untilChange<A extends (string | null)[], T>(
  load: (...args: A) => Promise<T>,
): (...args: A) => Promise<T> {
  let known = new Map<string, Promise<T>>();
  let knownAt = '';
  return (...args) => {
    const now = `${localDate()} ${localDataRev()}`;
    if (now !== knownAt) [known, knownAt] = [new Map(), now];
    const key = JSON.stringify(args);
    const held = known.get(key);
    if (held) return held;

    const of = known;
    const answer = load(...args);
    of.set(key, answer);
    answer.catch(() => of.delete(key));
    return answer;
  };
}
