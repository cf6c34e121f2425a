import { type CapsuleTask, removeTask, upsertTask } from '@/capsule';

/** Tells the capsule of one kind of work, until it is stopped. */
export type Feed = () => () => void;

/** The task stands while there is something to say. */
export function show(id: string, task: Omit<CapsuleTask, 'id'> | false): void {
  if (task) upsertTask({ id, ...task });
  else removeTask(id);
}

export const pictures = (covers: (string | null)[]): string[] =>
  covers.filter((cover): cover is string => !!cover).slice(0, 3);
