/**
 * Runs one task at a time, and lets households take turns: one that brings many tasks holds
 * up another household for no longer than a single task takes. A task that fails doesn't
 * stop the others.
 */
export function fairTurns() {
  const waiting = new Map<string, (() => Promise<void>)[]>();
  const begin = async () => {
    // A household with more tasks goes to the end of the map, and this loop reaches it again.
    for (const [household, tasks] of waiting) {
      await tasks.shift()!();
      waiting.delete(household);
      if (tasks.length > 0) waiting.set(household, tasks);
    }
  };
  return <T>(household: string, task: () => Promise<T>): Promise<T> =>
    new Promise((resolve, reject) => {
      const run = () => Promise.resolve().then(task).then(resolve, reject);
      const tasks = waiting.get(household);
      if (tasks) return void tasks.push(run);
      waiting.set(household, [run]);
      if (waiting.size === 1) void begin();
    });
}
