import { type AgeRange } from '@/lib/insight';
import { matchesBook, type SearchToken } from '@/lib/search-tokens';
import { countsAsUnread, isForeignLanguage } from '@/lib/text-form';
import { isUnidentified } from '@/lib/book-title';

import { type FoldedShelf, type ShelfEntry, volumesOf } from './fold';

export type BookFilter = 'all' | 'fit' | 'unread' | 'borrowed' | 'unknown';

export const LANGUAGE_FILTERS = ['all', 'zh', 'en', 'bilingual', 'wordless', 'foreign'] as const;
export type LanguageFilter = (typeof LANGUAGE_FILTERS)[number];

/** The books in this language, and the sets with a book in it. */
export function inLanguage(
  books: ShelfEntry[],
  language: LanguageFilter,
  shelf: FoldedShelf,
): ShelfEntry[] {
  if (language === 'all') return books;
  const matches = (book: ShelfEntry) =>
    language === 'foreign' ? isForeignLanguage(book.language) : book.language === language;
  return books.filter(
    (book) => matches(book) || (book.kind === 'set' && volumesOf(shelf, book.id).some(matches)),
  );
}

/** Finds books and sets. The name of a set also finds its books, and a book also finds its set. */
export function searchShelf(
  books: ShelfEntry[],
  tokens: SearchToken[],
  shelf: FoldedShelf,
): ShelfEntry[] {
  if (tokens.length === 0) return books;
  return books.filter((book) => {
    const set = book.parent_id && shelf.setById.get(book.parent_id);
    return matchesBook(tokens, book, ...(set ? [set] : volumesOf(shelf, book.id)));
  });
}

interface ShelfReader {
  readIds: ReadonlySet<string>;
  /** Whether a range of ages suits the child; false while the child's age is unknown. */
  fits: (age: AgeRange) => boolean;
}

/** The rule behind each filter chip. For a set, some of them also look at its books. */
export function bookRules(shelf: FoldedShelf, { readIds, fits }: ShelfReader) {
  const anyOf = (book: ShelfEntry, holds: (one: ShelfEntry) => boolean) =>
    holds(book) || (book.kind === 'set' && volumesOf(shelf, book.id).some(holds));
  const ageFits = ({ listen_age: age }: ShelfEntry) => age !== null && fits(age);

  const isRead = (book: ShelfEntry) => anyOf(book, ({ id }) => readIds.has(id));
  const rules: Record<BookFilter, (book: ShelfEntry) => boolean> = {
    all: () => true,
    fit: (book) => (book.card ? volumesOf(shelf, book.id).some(ageFits) : ageFits(book)),
    unread: (book) => countsAsUnread(book, isRead(book)),
    borrowed: (book) => anyOf(book, ({ borrowed }) => borrowed),
    unknown: (book) => isUnidentified(book) && book.ai_status !== 'pending',
  };
  return rules;
}

type BookRules = ReturnType<typeof bookRules>;

interface ChipCounts {
  borrowed: number;
  unknown: number;
  /** The percentage of books that suit the child; 100 only if all do, and 0 only if none does. */
  fitPct: number;
}

export function countChips(books: ShelfEntry[], rules: BookRules): ChipCounts {
  let [borrowed, unknown, fitting] = [0, 0, 0];
  for (const book of books) {
    if (rules.borrowed(book)) borrowed += 1;
    if (rules.unknown(book)) unknown += 1;
    if (rules.fit(book)) fitting += 1;
  }
  const share = Math.round((fitting / books.length) * 100);
  const fitPct =
    fitting === 0 ? 0 : fitting === books.length ? 100 : Math.min(99, Math.max(1, share));
  return { borrowed, unknown, fitPct };
}
