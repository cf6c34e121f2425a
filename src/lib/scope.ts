import { listenerSet, signal } from './signal';

/**
 * Grows when somebody signs in or out, and when the local data is deleted or begins to belong to
 * another family or child. Asynchronous work notes this number before its first wait, and drops its
 * result once it has grown.
 */
export const scopeEpoch = signal(0);

export const currentScopeEpoch = scopeEpoch.get;

export const moveScopeEpoch = () => scopeEpoch.set(scopeEpoch.get() + 1);

/**
 * Thrown when the account or family has changed while the work waited. The user needn't hear of it.
 */
export class ScopeLeft extends Error {}

/**
 * For work in several steps. Wrap the promise of each step in the function that this returns: if
 * the account or family has changed by the end of the step, it throws `ScopeLeft` instead of giving
 * the step's result or error.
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

/**
 * The listener is called whenever the family's data is deleted from this phone: once before and
 * once after. It can't be removed again.
 */
export const onLocalScopeWiped = (listener: () => void): void => void wiped.add(listener);

/**
 * Like `onLocalScopeWiped`, but not called when this phone's family has become part of another one:
 * the phone then keeps its waiting work, and finishes it for the other family.
 */
export const onLocalWorkWiped = (listener: () => void): void => void workWiped.add(listener);

export function tellLocalScopeWiped({ keepWork = false } = {}): void {
  if (!keepWork) workWiped.call();
  wiped.call();
}
