import { getCapsuleState } from './state';
import { type CapsuleState, type CapsuleTask, type Notice, type PageAction } from './types';

export interface CapsuleMode {
  mode: 'confirm' | 'action' | 'busy' | 'empty' | 'inbox';
  /** In "confirm" the task that waits for the user, in "busy" the first one that runs. */
  task: CapsuleTask | null;
  action: PageAction | null;
  notice: Notice | null;
  /** How many tasks run, without the quiet ones. */
  busyCount: number;
}

/**
 * Decides what the capsule shows. A notice doesn't change the mode, except that "inbox" turns into
 * "empty": the notice takes the place of the inbox button.
 */
export function resolve({ tasks, action, notice }: CapsuleState): CapsuleMode {
  const drawn = tasks.filter((task) => !task.quiet);
  const busy = drawn.filter((task) => task.kind === 'busy');
  const waiting = drawn.find((task) => task.kind === 'confirm');
  const rest = { action, notice, busyCount: busy.length };

  if (waiting && !action?.urgent) return { mode: 'confirm', task: waiting, ...rest };
  if (action) return { mode: 'action', task: null, ...rest };
  if (busy.length > 0) return { mode: 'busy', task: busy[0], ...rest };
  return { mode: notice ? 'empty' : 'inbox', task: null, ...rest };
}

/** Whether the capsule, as things stand, is the page action with a segment at its side. */
export function capsuleWillSplit(): boolean {
  const { mode, action, notice, busyCount } = resolve(getCapsuleState());
  if (mode !== 'action' || !action || notice) return false;
  return !!action.dismiss || (busyCount > 0 && !action.busy);
}
