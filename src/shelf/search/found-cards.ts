import { type FoundBook, type KnownBook } from '@/api/books';
import { type BookNaming } from '@/jobs/name-scanned-book';
import { type AgeRange } from '@/lib/insight';
import { searchForm } from '@/lib/search-tokens';
import { type UiStrings } from '@/strings';

/** A found book as its card shows it, and what opening or wishing it needs. */
export interface FoundCard {
  key: string;
  /** Null if the catalogue lacks the book. Opening or wishing for it then adds it there first. */
  bookId: string | null;
  record: FoundBook;
  /** How the user came by the book, for the service to note. */
  source: string;
  /** Names the set that the book is a volume of. */
  setLine: string | null;
  meta: string;
  /** Where the book was found, if that isn't the catalogue. */
  tag: string | null;
  listenAge: AgeRange | null;
}

/** A book picked as the one behind a barcode, or a title typed for it. */
export interface NamingPick {
  title: string;
  author: string | null;
  cover: string | null;
  from: BookNaming['from'] | null;
}

const nameOf = ({ title, author }: FoundBook) => `${title}|${author ?? ''}`;

export const aiKey = (book: FoundBook): string => `ai-${book.isbn || nameOf(book)}`;

const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ');

const setLineOf = ({ set_title: set, volume_no }: FoundBook, t: UiStrings) =>
  set ? t.setBreadcrumb(set, volume_no) : null;

const publication = ({ author, publisher }: FoundBook, { webSearch }: UiStrings) =>
  joined(author, publisher) || webSearch.pubPending;

export function knownCard(book: KnownBook, t: UiStrings): FoundCard {
  const { douban, authorPending } = t.webSearch;
  const rating = book.douban ? douban(String(book.douban)) : null;
  return {
    key: book.id,
    bookId: book.id,
    record: book,
    source: 'search',
    tag: null,
    setLine: setLineOf(book, t),
    meta: joined(book.author, book.publisher, rating) || authorPending,
    listenAge: book.listen_age ?? null,
  };
}

export function outsideCard(book: FoundBook, t: UiStrings): FoundCard {
  const source = book.meta_source ?? '';
  const names: Record<string, string> = t.webSearch.sources;
  return {
    key: book.isbn || book.dd_pid || nameOf(book),
    bookId: null,
    record: book,
    source,
    setLine: null,
    listenAge: null,
    meta: publication(book, t),
    tag: (Object.hasOwn(names, source) && names[source]) || source || null,
  };
}

export const aiCard = (book: FoundBook, t: UiStrings): FoundCard => ({
  key: aiKey(book),
  record: book,
  source: 'ai_search',
  tag: t.webSearch.sources.ai,
  bookId: (book.known && book.id) || null,
  setLine: book.known ? setLineOf(book, t) : null,
  meta: publication(book, t),
  listenAge: book.listen_age ?? null,
});

/** A book of which only the title is known, as the user has typed it. */
export const typedCard = (title: string): FoundCard => ({
  key: `typed-${title}`,
  bookId: null,
  record: { title },
  source: 'manual',
  setLine: null,
  meta: '',
  tag: null,
  listenAge: null,
});

export const pickOf = ({ record, bookId, source }: FoundCard): NamingPick => ({
  title: record.title,
  author: record.author ?? null,
  cover: record.cover_url ?? null,
  from: { bookId, publisher: record.publisher ?? null, source },
});

/** One card for each book, also where an answer names it twice. */
export const withoutRepeats = (cards: FoundCard[]): FoundCard[] =>
  [...new Map([...cards].reverse().map((card) => [card.key, card])).values()].reverse();

const compact = (title: string) => searchForm(title).replace(/\s+/g, '');

/** Whether a book that the AI found stands on the page already. */
export function listedAbove(
  excludeIds: ReadonlySet<string>,
  known: KnownBook[],
  outside: FoundBook[],
): (book: FoundBook) => boolean {
  const above = [...known, ...outside];
  const ids = new Set(known.map(({ id }) => id));
  const isbns = new Set(above.flatMap(({ isbn }) => isbn || []));
  const titles = new Set(above.map(({ title }) => compact(title)));
  return ({ id, isbn, title }) =>
    (!!id && (excludeIds.has(id) || ids.has(id))) ||
    (!!isbn && isbns.has(isbn)) ||
    titles.has(compact(title));
}
