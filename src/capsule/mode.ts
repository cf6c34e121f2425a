import { getCapsuleState } from './state';
import { type CapsuleState, type CapsuleTask, type Notice, type PageAction } from './types';

export interface CapsuleMode {
  mode: 'confirm' | 'action' | 'busy' | 'empty' | 'inbox';
  /** The task that waits in "confirm", the first one that runs in "busy". */
  task: CapsuleTask | null;
  action: PageAction | null;
  notice: Notice | null;
  /** Tasks that run, in every mode. */
  busyCount: number;
}

/** What the capsule stands for. A notice is drawn over any mode and never changes it. */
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
