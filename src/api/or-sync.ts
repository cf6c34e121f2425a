import { bringChanges } from './unknown-books';

/**
 * For a request that changes what the family's phones share. Without its answer nobody knows whether
 * the service has done it, and a refusal may speak of what another phone has changed: this phone asks
 * how things stand. The failure stays the caller's, who stops there: what is written after it would
 * miss the sync.
 */
export function orSync<T>(answer: Promise<T>): Promise<T> {
  return answer.catch((error) => {
    bringChanges.call(Infinity).catch(() => undefined);
    throw error;
  });
}
