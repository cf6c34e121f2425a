import { listenerSet, signal } from './signal';

/**
 * The account, family and child that the local data belongs to. Asynchronous work notes the epoch
 * before its first wait and drops its result once the epoch has moved.
 */
export const scopeEpoch = signal(0);

export const currentScopeEpoch = scopeEpoch.get;

export const moveScopeEpoch = () => scopeEpoch.set(scopeEpoch.get() + 1);

/** The account or family changed while the work waited; nobody has to hear of it. */
export class ScopeLeft extends Error {}

/**
 * For work in several steps: lets no answer through, and no failure, that came after the account or
 * family has changed.
 */
export function scopeGuard(): <T>(answer: Promise<T>) => Promise<T> {
  const epoch = currentScopeEpoch();
  const check = () => {
    if (epoch !== currentScopeEpoch()) throw new ScopeLeft('superseded');
  };
  return (answer) => answer.finally(check);
}

const wiped = listenerSet();
const workWiped = listenerSet();

/** Called twice in every local wipe, before the data goes and after it; never unsubscribed. */
export const onLocalScopeWiped = (listener: () => void): void => void wiped.add(listener);

/** The same, but not where the family has become part of another one, in which its work goes on. */
export const onLocalWorkWiped = (listener: () => void): void => void workWiped.add(listener);

export function tellLocalScopeWiped({ keepWork = false } = {}): void {
  if (!keepWork) workWiped.call();
  wiped.call();
}
