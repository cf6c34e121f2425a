import { userStrings } from '@/api/languages';
import { type CapsuleTask, removeTask, upsertTask } from '@/capsule';
import { type UiStrings } from '@/strings';

/** What the capsule says while jobs are under way. */
export interface BusyTask<T> {
  id: string;
  /** Listed in the inbox, but not shown in the capsule. */
  quiet?: boolean;
  say: (jobs: readonly T[], t: UiStrings) => Pick<CapsuleTask, 'title' | 'detail'>;
}

/** Calls `jobs` again once the texts are loaded, since the last job may have ended by then. */
export async function showBusyTask<T>(
  { id, quiet, say }: BusyTask<T>,
  jobs: () => readonly T[],
): Promise<void> {
  const t = jobs().length > 0 && (await userStrings());
  if (!t || jobs().length === 0) removeTask(id);
  else upsertTask({ id, quiet, kind: 'busy', ...say(jobs(), t) });
}
