import { type CapsuleTask, removeTask, upsertTask } from '@/capsule';

/** Keeps the capsule informed about one kind of work. Returns a function that ends this. */
export type Feed = () => () => void;

/** Shows the task in the capsule; `false` removes it. */
export function show(id: string, task: Omit<CapsuleTask, 'id'> | false): void {
  if (task) upsertTask({ id, ...task });
  else removeTask(id);
}

export const pictures = (covers: (string | null)[]): string[] =>
  covers.filter((cover): cover is string => !!cover).slice(0, 3);
