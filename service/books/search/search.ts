import { setImmediate as nextTurn } from 'node:timers/promises';

import { type FoundBook, type KnownBook } from '@/api/wire/books';
import { PENDING_TITLE } from '@/lib/book-title';
import { holds, nameForm, searchForm, searchWords } from '@/lib/search-tokens';
import { notForKids } from '@/lib/text-form';

import { idOf, type Insight, insightOf, isbnOf } from '../../catalogue/books';
import { type Entry } from '../../catalogue/entry';
import { searchedEntries } from '../../catalogue/searched-entries';
import { type Member } from '../../core/callers';
import { type Service } from '../../core/service';
import { sign } from '../../core/signature';
import { type Book, getBook, HERE, insightIn } from '../catalogue';
import { offered } from '../offered';
import { realBook } from '../outside/outside-books';
import { onShelf } from '../shelf';
import { isIdle, spokenOf } from './spoken-of';

const MOST_KNOWN = 20;
/** A search looks at this many books at a time. Other requests are answered in between. */
const AT_ONCE = 4000;
/**
 * The words of a text of these characters alone differ from their search form only in capitals, quotes
 * and the marks behind them, so the database itself can look for a word in it. "&" isn't among them: a
 * search takes it for "and". Apostrophes don't count for the database, since many people leave them out.
 */
const SIMPLE_SIGNS = " -%''-_a-~一-鿿";

/** The books that a family may find, some at a time. Most of those that lack the word are left out. */
async function* visibleBooks<Column extends keyof Book>(
  { db }: Service,
  who: Member,
  columns: readonly Column[],
  word = '',
) {
  const text = `concat_ws(' ', ${columns.join()})`;
  const next = `SELECT ${columns.join()} FROM books
    WHERE ${HERE} AND rowid > ? AND rowid <= ? AND title <> ? AND (replace(${text}, '''', '') LIKE ? OR ${text} GLOB '*[^${SIMPLE_SIGNS}]*')`;
  const { last } = db.get<{ last: number }>('SELECT MAX(rowid) AS last FROM books')!;
  for (let at = 0; at < last; at += AT_ONCE) {
    const values = [who.familyId, at, at + AT_ONCE, PENDING_TITLE, `%${word.replace(/'/g, '')}%`];
    yield db.all<Pick<Book, Column>>(next, ...values);
    await nextTurn();
  }
}

export const isVisible = ({ db }: Service, who: Member, isbn: string) =>
  Boolean(
    db.get(
      `SELECT 1 FROM books WHERE ${HERE} AND isbn = ? AND title <> ?`,
      ...[who.familyId, isbn, PENDING_TITLE],
    ),
  );

/**
 * Whether a search by title leaves this book out: children find no books for adults, and nobody finds
 * erotica, except for what stands on the family's own shelf.
 */
export const isKeptFrom = (
  service: Service,
  who: Member,
  { id, isbn, audience }: Pick<Book, 'id' | 'isbn' | 'audience'>,
): boolean =>
  notForKids(audience) &&
  (who.childId !== null || Boolean(realBook(service, isbn)?.audience)) &&
  !onShelf(service.db, who.familyId, id);

/** A book as a search shows it, with what helps a parent to choose. */
export function foundBook({ db }: Service, who: Member, bookId: string): KnownBook {
  const book = getBook(db, bookId)!;
  const { id, title, author, publisher, isbn, cover_url, kind, volume_no } = book;
  const insight = insightIn(book);
  const set = book.parent_id ? getBook(db, book.parent_id) : null;
  return {
    id,
    title,
    author,
    publisher,
    isbn,
    cover_url,
    kind,
    volume_no,
    on_shelf: onShelf(db, who.familyId, id),
    set_title: set?.title ?? null,
    listen_age: insight?.listen_age ?? null,
    douban: insight?.ratings?.douban?.score ?? null,
  };
}

/**
 * The catalogue's books that contain every word. Those whose title begins with the first
 * word come first.
 */
export async function searchCatalogue(
  service: Service,
  who: Member,
  query: string,
): Promise<KnownBook[]> {
  const words = searchWords(query);
  if (words.length === 0) return [];
  const longest = words.reduce((one, other) => (other.length > one.length ? other : one));
  const place = (book: Pick<Book, 'title' | 'author' | 'series' | 'isbn'>) => {
    const title = nameForm(book.title);
    const rest = nameForm([book.author, book.series, book.isbn].join(' '));
    if (!words.every((word) => holds(title, word) || holds(rest, word))) return null;
    if (title.startsWith(words[0])) return 0;
    return holds(title, words[0]) ? 1 : 2;
  };
  let best: { id: string; title: string; at: number }[] = [];
  const columns = ['id', 'title', 'author', 'series', 'isbn', 'audience'] as const;
  // Of a Chinese word, the database looks only for the first character: between two of them, a
  // title may have punctuation that nobody types.
  const sign = /\p{Script=Han}/u.exec(longest)?.[0] ?? longest;
  for await (const books of visibleBooks(service, who, columns, sign)) {
    const found = books.flatMap((book) => {
      const at = place(book);
      if (at === null || isKeptFrom(service, who, book)) return [];
      return { id: book.id, title: book.title, at };
    });
    best = [...best, ...found]
      .sort((a, b) => a.at - b.at || a.title.localeCompare(b.title, 'zh'))
      .slice(0, MOST_KNOWN);
  }
  return best.map(({ id }) => foundBook(service, who, id));
}

const coverOf = (service: Service, { key }: Entry) => {
  const cover_url = `/covers/${key}.webp`;
  return { cover_url, cover_sig: sign(service, cover_url) };
};

const themesOf = ({ themes = [] }: Entry) => themes.flat().join(' ');

/** Invented books that this catalogue lacks, as bookshops and public catalogues would have them. */
export function searchEntries(service: Service, who: Member, query: string): FoundBook[] {
  const words = searchWords(query);
  return offered(service, searchedEntries)
    .filter((entry) => {
      const text = nameForm([entry.title, entry.author, themesOf(entry)].join(' '));
      return entry.from !== 'ai' && words.length > 0 && words.every((word) => holds(text, word));
    })
    .filter((entry) => !isVisible(service, who, isbnOf(entry)))
    .map((entry) => ({
      isbn: isbnOf(entry),
      title: entry.title,
      author: entry.author,
      publisher: entry.publisher,
      ...coverOf(service, entry),
      meta_source: entry.from,
      dd_pid: entry.from === 'dangdang' ? idOf(entry.key).slice(0, 8) : null,
    }));
}

/** The words of a text. Single characters are left out, also Chinese ones. */
export function meanings(text: string): string[] {
  const segments = new Intl.Segmenter('zh', { granularity: 'word' }).segment(searchForm(text));
  return [...segments]
    .filter(({ isWordLike, segment }) => isWordLike && segment.length > 1)
    .map(({ segment }) => segment);
}

/** What an evaluation tells of a book, in both languages, without the names of its fields. */
const toldIn = (insight: Insight | null): unknown[] =>
  [insight, insight?.translations?.en].flatMap((texts) => [
    texts?.summary,
    texts?.themes,
    texts?.content_notes?.map(({ evidence }) => evidence),
  ]);

/** Children's books that may be about what somebody asks for, from this catalogue and from outside. */
export async function searchByMeaning(
  service: Service,
  who: Member,
  { query, exclude, limit }: { query: string; exclude: string[]; limit: number },
): Promise<FoundBook[]> {
  const asked = meanings(query).filter((word) => !isIdle(word));
  const saidIn = spokenOf(asked);
  // Half of the words are enough, and two in any case: hardly any book about being afraid of the
  // dark says both "afraid" and "dark".
  const enough = Math.min(2, Math.max(1, Math.ceil(asked.length / 2)));
  const skipped = new Set(exclude.map(searchForm));
  const found: { points: number; show: () => FoundBook }[] = [];
  const consider = (title: string, about: unknown[], show: () => FoundBook) => {
    const points = saidIn(searchForm(about.join(' '))).length;
    if (points >= enough && !skipped.has(searchForm(title))) found.push({ points, show });
  };

  for (const entry of offered(service, searchedEntries)) {
    const { title, author, publisher, summary = [] } = entry;
    if (isVisible(service, who, isbnOf(entry))) continue;
    consider(title, [title, author, themesOf(entry), ...summary], () => ({
      isbn: isbnOf(entry),
      title,
      author,
      publisher,
      ...coverOf(service, entry),
      listen_age: insightOf(entry)?.listen_age ?? null,
      known: false,
    }));
  }
  const columns = ['id', 'title', 'author', 'insight', 'audience'] as const;
  for await (const books of visibleBooks(service, who, columns)) {
    for (const book of books) {
      if (notForKids(book.audience)) continue;
      const { id, title, author } = book;
      const show = () => ({ ...foundBook(service, who, id), known: true });
      consider(title, [title, author, ...toldIn(insightIn(book))], show);
    }
  }
  return found
    .sort((a, b) => b.points - a.points)
    .slice(0, limit)
    .map(({ show }) => show());
}
