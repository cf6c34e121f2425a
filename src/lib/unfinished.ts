let count = 0;

/** For what a person has asked for: until it is done, the end of the page would take it along. */
export function unfinished<T>(work: Promise<T>): Promise<T> {
  count += 1;
  return work.finally(() => void (count -= 1));
}

export const hasUnfinished = (): boolean => count > 0;
