import { bringChanges } from './unknown-books';

/**
 * For a request that changes what the family's phones share. If it fails, a sync finds out how
 * things stand: the service may have done it although its answer was lost, or another phone's
 * change may be the reason for a refusal. The caller gets the failure, too, and must stop there:
 * what it writes afterwards could miss that sync.
 */
export function orSync<T>(answer: Promise<T>): Promise<T> {
  return answer.catch((error) => {
    bringChanges.call(Infinity).catch(() => undefined);
    throw error;
  });
}
