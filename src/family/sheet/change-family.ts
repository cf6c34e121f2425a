import { signal, useSignal } from '@/lib/signal';

import { confirmScopeChange } from '../confirm-scope-change';

/**
 * What the change that is under way is about: the id of a family or an invitation, or a word like
 * `join`.
 */
const running = signal<string | null>(null);

export const useRunningChange = () => useSignal(running);

/** Moves the phone to another family, one change at a time. False when nothing was changed. */
export async function changeFamily(what: string, act: () => Promise<void>): Promise<boolean> {
  if (running.get()) return false;
  running.set(what);
  try {
    if (!(await confirmScopeChange())) return false;
    await act();
    return true;
  } finally {
    running.set(null);
  }
}
