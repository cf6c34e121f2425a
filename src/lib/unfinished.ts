let count = 0;

/**
 * Counts what the user has asked for until it is done. If the browser closes the database before
 * that, the app starts again and tells the user that the last entry may be lost.
 */
export function unfinished<T>(work: Promise<T>): Promise<T> {
  count += 1;
  return work.finally(() => void (count -= 1));
}

export const hasUnfinished = (): boolean => count > 0;
