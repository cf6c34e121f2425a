let count = 0;

/** Counts what a person has asked for until it is done: if the page ends before, it is lost. */
export function unfinished<T>(work: Promise<T>): Promise<T> {
  count += 1;
  return work.finally(() => void (count -= 1));
}

export const hasUnfinished = (): boolean => count > 0;
