/*
 * Turns taps, typing and dragging into the page and minutes of a reading log, and builds the list
 * of books to choose from. The page stays text, as in the field, and is read as a number when a
 * step or the log needs it. Steps go through withPage, which keeps the page within the book, and
 * the finished flag follows the page where the length is known. The functions return new entries
 * and leave those given to them unchanged.
 */
import { clamp } from '@/lib/clamp';
import { digitsIn } from '@/lib/digits';
import { wholeNumber } from '@/lib/whole-number';
import { MAX_PAGE } from '@/log/entry/log-draft';
import { type Book } from '@/store/books';
import { type ReadingMode } from '@/store/reading-logs';
import { type BookInProgress } from '@/store/reading-now';
import { type UiStrings } from '@/strings';

const MAX_MINUTES = 600;

/** A book whose page can be noted. */
export interface LogChoice {
  id: string;
  title: string;
  cover: string | null;
  pages: number | null;
  /** The page noted last. */
  last: number | null;
  mode: ReadingMode | null;
  sub: string;
}

export function logChoices(
  reading: BookInProgress[],
  candidates: { book: Pick<Book, 'id' | 'title' | 'cover_url' | 'pages'> }[],
  t: UiStrings['planPage']['school'],
): LogChoice[] {
  // The map keeps the order of insertion, so books in progress come before candidates.
  const choices = new Map<string, LogChoice>();
  for (const { book_id: id, title, cover_url: cover, pages, page_no: last, mode } of reading) {
    choices.set(id, { id, title, cover, pages, last, mode, sub: t.logContinue });
  }
  for (const { book } of candidates) {
    // A book in progress that is also a candidate keeps its last page and mode; setting it again
    // would replace both with null. Repeated candidates are dropped here, too.
    if (choices.has(book.id)) continue;
    const { id, title, cover_url: cover, pages } = book;
    // A count of 0 becomes null, because withPage falls back to MAX_PAGE only for null.
    const known = pages || null;
    choices.set(id, { id, title, cover, pages: known, last: null, mode: null, sub: t.logNew });
  }
  return [...choices.values()];
}

/** What the user has entered about how far the child came. */
export interface PageEntry {
  pageText: string;
  finished: boolean;
}

type Subject = Pick<LogChoice, 'pages' | 'last'>;

export const pageIn = ({ pageText }: PageEntry): number | null => wholeNumber(pageText, MAX_PAGE);

/**
 * With 120 pages, 119 is not through and 120 is. Without a page count the page proves nothing, so
 * the flag passed as otherwise stands.
 */
const isThrough = (page: number, { pages }: Subject, otherwise: boolean) =>
  pages ? page >= pages : otherwise;

export const firstEntry = ({ last }: Subject): PageEntry => ({
  pageText: String(last ?? 1),
  finished: false,
});

/** Sets the page by a button or on the track, but never beyond the book's end. */
export function withPage(entry: PageEntry, book: Subject, page: number): PageEntry {
  const to = clamp(Math.round(page), 1, book.pages ?? MAX_PAGE);
  return { pageText: String(to), finished: isThrough(to, book, entry.finished) };
}

export function stepped(entry: PageEntry, book: Subject, step: 1 | -1): PageEntry {
  // From an empty field a step starts at the last page noted; without one, forward goes from 0 to
  // 1, and back from 1 to 0, which withPage lifts to 1.
  const from = pageIn(entry) ?? book.last ?? (step === 1 ? 0 : 1);
  return withPage(entry, book, from + step);
}

export function typedPage(entry: PageEntry, book: Subject, text: string): PageEntry {
  const pageText = digitsIn(text, 4);
  // Typed pages are not clamped: 130 in a book of 120 pages stays in the field and counts as
  // finished. Emptying the field leaves the flag as it was.
  const finished = pageText ? isThrough(Number(pageText), book, entry.finished) : entry.finished;
  return { pageText, finished };
}

export const withFinished = (
  entry: PageEntry,
  { pages }: Subject,
  finished: boolean,
): PageEntry => ({
  pageText: finished ? (pages ? String(pages) : '') : entry.pageText,
  finished,
});

/** The page to log. With an empty field, a book that has just been begun gets its first page. */
export function pageToLog(entry: PageEntry, { last }: Subject): number | null {
  // Null means that no page is logged: the field is empty and the book is finished or has an
  // earlier page.
  return pageIn(entry) ?? (entry.finished || last !== null ? null : 1);
}

export const minutesIn = (text: string): number | null => {
  const minutes = parseInt(text, 10);
  // parseInt gives NaN for an empty text, and NaN > 0 is false, so that ends as null, too.
  return minutes > 0 ? Math.min(MAX_MINUTES, minutes) : null;
};

export const steppedMinutes = (text: string, usual: number, step: 5 | -5): string => {
  const minutes = minutesIn(text);
  // An empty field goes up from 0 to 5, but down from the usual time, such as 20 to 15.
  return String(
    step === 5 ? Math.min(MAX_MINUTES, (minutes ?? 0) + 5) : Math.max(5, (minutes ?? usual) - 5),
  );
};
