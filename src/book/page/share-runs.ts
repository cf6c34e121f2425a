interface Run<T> {
  now: Promise<T>;
  next: Promise<T> | null;
}

/**
 * For work that several callers may ask for at the same time: it runs once at a time for each key.
 * Callers who come during a run share the next one, since the current run may have begun too early
 * to see the change that they come for.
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
