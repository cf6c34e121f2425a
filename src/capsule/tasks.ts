import { announce } from '@/platform/announce';

import { changeCapsule, getCapsuleState } from './state';
import { type CapsuleTask } from './types';

/** A finished task stays readable for this long, unless something else takes the capsule. */
const LINGER_MS = 1500;

const lingering = new Map<string, ReturnType<typeof setTimeout>>();

const withoutTask = (id: string) => getCapsuleState().tasks.filter((task) => task.id !== id);

function stay(id: string): void {
  clearTimeout(lingering.get(id));
  lingering.delete(id);
}

/**
 * Ends the tasks that are finished and only stay readable. Returns the others, which the caller
 * puts into the capsule's state.
 */
export function withoutLingering(): readonly CapsuleTask[] {
  const { tasks } = getCapsuleState();
  if (lingering.size === 0) return tasks;
  const left = tasks.filter((task) => !lingering.has(task.id));
  forgetLingering();
  return left;
}

export function forgetLingering(): void {
  for (const timer of lingering.values()) clearTimeout(timer);
  lingering.clear();
}

export const getTasks = (): CapsuleTask[] => [...getCapsuleState().tasks];

/** Adds a task. If there is one with the same id, the new one takes its place in the list. */
export function upsertTask(task: CapsuleTask): void {
  const known = getCapsuleState().tasks.some(({ id }) => id === task.id);
  if (!known && task.kind === 'confirm') announce(task.title);
  if (known) stay(task.id);
  const tasks = known || task.quiet ? getCapsuleState().tasks : withoutLingering();
  changeCapsule({
    tasks: known ? tasks.map((other) => (other.id === task.id ? task : other)) : [...tasks, task],
  });
}

export function removeTask(id: string, { immediate = false } = {}): void {
  const { tasks, notice } = getCapsuleState();
  const task = tasks.find((other) => other.id === id);
  if (!task || (lingering.has(id) && !immediate)) return;

  stay(id);
  if (immediate || task.kind === 'confirm' || task.quiet || notice) {
    changeCapsule({ tasks: withoutTask(id) });
    return;
  }
  const leave = () => {
    lingering.delete(id);
    changeCapsule({ tasks: withoutTask(id) });
  };
  lingering.set(id, setTimeout(leave, LINGER_MS));
}
