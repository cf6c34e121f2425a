import { signal, useSignal } from '@/lib/signal';

import { confirmScopeChange } from '../confirm-scope-change';

/** What is being changed: a family's or an invitation's id, or a word for it. */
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
