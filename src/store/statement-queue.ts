type Act<T> = () => Promise<T>;

interface StatementQueue {
  read: <T>(act: Act<T>, sql: string) => Promise<T>;
  write: <T>(act: Act<T>, sql: string) => Promise<T>;
  /** Has the shared connection to itself: everybody else's statements wait. */
  alone: <T>(task: Act<T>) => Promise<T>;
  /** Works on another connection: only writes and transactions wait. */
  apart: <T>(task: Act<T>) => Promise<T>;
}

const LONG_MS = 5000;

/**
 * Waits for a transaction, and logs a warning if that takes long. The usual mistake is a
 * transaction that calls a store function without its `tx`: the two then wait for each other for
 * ever, and without the warning nothing would tell why the app stands still.
 */
async function heldUp(wait: Promise<unknown>, what: string): Promise<void> {
  const timer = setTimeout(
    () => console.warn(`[store] has waited for a transaction for ${LONG_MS / 1000} s: ${what}`),
    LONG_MS,
  );
  await wait;
  clearTimeout(timer);
}

/** Keeps the statements of one task out of the transaction of another; `failed` hears of each failure. */
export function statementQueue(failed: (error: unknown) => void): StatementQueue {
  /** The end of the last write or transaction that was asked for. */
  let lastAsked: Promise<unknown> | null = null;
  /** The end of the transaction that has the shared connection to itself. */
  let running: Promise<unknown> | null = null;
  const reads = new Set<Promise<unknown>>();

  function track<T>(result: Promise<T>): Promise<T> {
    const done = () => void reads.delete(result);
    reads.add(result);
    result.then(done, (error) => {
      done();
      failed(error);
    });
    return result;
  }

  /** Each write waits for the one before it: a phone that gets two may run them in any order. */
  function write<T>(act: Act<T>, sql: string): Promise<T> {
    const result = lastAsked ? heldUp(lastAsked, sql).then(act) : act();
    const free = () => {
      if (lastAsked === end) lastAsked = null;
    };
    const end = result.then(free, (error) => {
      free();
      failed(error);
    });
    lastAsked = end;
    return result;
  }

  return {
    async read(act, sql) {
      while (running) await heldUp(running, sql);
      return track(act());
    },
    write,
    alone: (task) =>
      write(async () => {
        const result = Promise.allSettled(reads).then(task);
        const free = () => void (running = null);
        running = result.then(free, free);
        return result;
      }, 'another transaction'),
    apart: (task) => write(task, 'another transaction'),
  };
}
