/**
 * Lets tasks wait for each other, so that each begins with what the one before it has left. A failed
 * task stops nobody.
 */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(task: () => Promise<T>): Promise<T> => {
    const run = last.then(task);
    last = run.catch(() => {});
    return run;
  };
}
