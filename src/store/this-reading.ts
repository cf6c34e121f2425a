/** How far a log says that its book was read. */
export interface Progress {
  finished: number | null;
  page_no: number | null;
  /** Those of the book. */
  pages: number | null;
}

/** Also where only its last page was noted. */
export const isThrough = ({ finished, page_no, pages }: Progress): boolean =>
  finished === 1 || (page_no ?? 0) >= (pages || Infinity);

/** That a book is finished may be said after its last page was noted; a page further back begins anew. */
const isOver = (log: Progress, next: Progress) =>
  log.finished === 1 || (isThrough(log) && (next.page_no ?? Infinity) < (log.page_no ?? 0));

/** Those of a book's logs, oldest first, that belong to the same reading as the last one. */
export function thisReading<Log extends Progress>(logs: Log[]): Log[] {
  const before = logs.slice(0, -1).findLastIndex((log, at) => isOver(log, logs[at + 1]!));
  return logs.slice(before + 1);
}
