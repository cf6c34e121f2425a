interface Run<T> {
  now: Promise<T>;
  next: Promise<T> | null;
}

/**
 * For work that several ask for at once: one run at a time for each key. Whoever comes while it runs
 * shares the run after it, as this one may have missed what brought them.
 */
export function shareRuns<T>(work: (key: string) => Promise<T>): (key: string) => Promise<T> {
  const runs = new Map<string, Run<T>>();
  return function call(key): Promise<T> {
    const run = runs.get(key);
    if (run) {
      const again = () => call(key);
      run.next ??= run.now.then(again, again);
      return run.next;
    }
    const now = work(key).finally(() => runs.delete(key));
    runs.set(key, { now, next: null });
    return now;
  };
}
