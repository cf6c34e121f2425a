/** How far a log says that its book was read. */
export interface Progress {
  finished: number | null;
  page_no: number | null;
  /** How many pages the book has. */
  pages: number | null;
  read_at: string;
}

/** Whether the book was read to its end: it is marked as finished, or its last page was noted. */
export const isThrough = ({ finished, page_no, pages }: Progress): boolean =>
  finished === 1 || (page_no ?? 0) >= (pages || Infinity);

/** Stories end before a book's last page: notes, thanks or a look at the next volume follow. */
const AFTER_THE_STORY = 10;

/**
 * Whether a log stands for a reading of the whole book. It does if it notes no page, since most books
 * are read in one go. A page before the end means that the reading went on another time, or stopped.
 */
export const isWhole = ({ finished, page_no, pages }: Omit<Progress, 'read_at'>): boolean =>
  finished === 1 || !page_no || page_no >= (pages || Infinity) - AFTER_THE_STORY;

/** Logs that follow each other within this time belong to one sitting. */
export const SAME_SITTING_MS = 30 * 60_000;

/** Whether both logs mean the same end: child and parent may both log it on the same evening. */
const isSameEnd = (log: Progress, next: Progress) =>
  isThrough(next) && log.read_at.slice(0, 10) === next.read_at.slice(0, 10);

/**
 * Whether a reading of the book ends with `log`, so that `next` begins another one. If only the
 * last page was noted, `next` may still add the mark that the book is finished. Then only an
 * earlier page in `next` begins a new reading.
 */
const isOver = (log: Progress, next: Progress) =>
  log.finished === 1
    ? !isSameEnd(log, next)
    : isThrough(log) && (next.page_no ?? Infinity) < (log.page_no ?? 0);

/** Of a book's logs, oldest first, those that belong to the same reading as the last log. */
export function thisReading<Log extends Progress>(logs: Log[]): Log[] {
  const before = logs.slice(0, -1).findLastIndex((log, at) => isOver(log, logs[at + 1]!));
  return logs.slice(before + 1);
}
