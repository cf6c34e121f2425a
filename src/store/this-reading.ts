import { SHORT_PAGES } from '@/constants/short-book';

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
 * Whether the whole book was read when a log was written. A log that notes no page says so, too, since
 * most books are read in one go.
 */
export const isWhole = ({ finished, page_no, pages }: Omit<Progress, 'read_at'>): boolean =>
  finished === 1 || !page_no || page_no >= (pages || Infinity) - AFTER_THE_STORY;

/** Whether `next` merely adds the pages, or the mark, that `log` still lacked at the book's end. */
const readsOn = (log: Progress, next: Progress): boolean =>
  log.finished !== 1 &&
  !!log.page_no &&
  (next.page_no ? next.page_no > log.page_no : next.finished === 1);

const tellsHowFar = ({ finished, page_no }: Progress): boolean => finished === 1 || !!page_no;

/**
 * One log for each time that a book was read as a whole. `logs` has the oldest first. Many families
 * note a page only now and then: once a long book was left in the middle, logs without a page go on
 * from there, and don't say that it was read to its end.
 */
export function wholeReadings<Log extends Progress & { book_id: string }>(logs: Log[]): Log[] {
  const noted = new Map<string, Log>();
  return logs.filter((log) => {
    const before = noted.get(log.book_id);
    if (tellsHowFar(log)) noted.set(log.book_id, log);
    if (!before || !isWhole(log)) return isWhole(log);
    const isShort = (log.pages || Infinity) <= SHORT_PAGES;
    return isWhole(before) ? !readsOn(before, log) : tellsHowFar(log) || isShort;
  });
}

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
