/** How far a log says that its book was read. */
export interface Progress {
  finished: number | null;
  page_no: number | null;
  /** Those of the book. */
  pages: number | null;
  read_at: string;
}

/** Also where only its last page was noted. */
export const isThrough = ({ finished, page_no, pages }: Progress): boolean =>
  finished === 1 || (page_no ?? 0) >= (pages || Infinity);

/** Child and parent may both log the end of a book on one evening. */
const isSameEnd = (log: Progress, next: Progress) =>
  isThrough(next) && log.read_at.slice(0, 10) === next.read_at.slice(0, 10);

/** That a book is finished may be said after its last page was noted; a page further back begins anew. */
const isOver = (log: Progress, next: Progress) =>
  log.finished === 1
    ? !isSameEnd(log, next)
    : isThrough(log) && (next.page_no ?? Infinity) < (log.page_no ?? 0);

/** Those of a book's logs, oldest first, that belong to the same reading as the last one. */
export function thisReading<Log extends Progress>(logs: Log[]): Log[] {
  const before = logs.slice(0, -1).findLastIndex((log, at) => isOver(log, logs[at + 1]!));
  return logs.slice(before + 1);
}
