/**
 * Runs tasks one after another, so that each can build on what the one before it has done. If a
 * task fails, the next ones still run.
 */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(task: () => Promise<T>): Promise<T> => {
    const run = last.then(task);
    last = run.catch(() => {});
    return run;
  };
}
