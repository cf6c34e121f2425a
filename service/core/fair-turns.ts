/**
 * Lets tasks wait for each other, while households take turns: one that brings many holds up another
 * for no longer than a single task takes. A failed one stops nobody.
 */
export function fairTurns() {
  const waiting = new Map<string, (() => Promise<void>)[]>();
  const begin = async () => {
    // What is put back into the map comes again, after all others.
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
