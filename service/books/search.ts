/*
 * Searches the catalogue and the outside books for what somebody types, by exact words or by
 * meaning. Whatever reads the catalogue starts from the same visible rows: books that aren't
 * merged into another, aren't waiting for a title, and belong to everybody or to the asking
 * family. The word searches demand that all the words occur, while the search by meaning gives
 * points and asks for a minimum. Texts and queries go through the same folding first, since a
 * comparison fails if just one side is folded. Full entries are built for the few results that
 * remain after sorting and cutting.
 */
import { type FoundBook, type KnownBook } from '@/api/wire/books';

import { idOf, insightOf, isbnOf } from '../catalogue/books';
import { type Entry } from '../catalogue/entry';
import { outsideBooks } from '../catalogue/outside-books';
import { type Member } from '../core/callers';
import { type Service } from '../core/service';
import { sign } from '../core/signature';
import { type Book, getBook, insightIn, PENDING_TITLE } from './catalogue';
import { onShelf } from './shelf';

/**
 * Applied after sorting, so the cut takes away the weakest matches.
 */
const MOST_KNOWN = 20;

/**
 * NFKC turns full-width letters and digits into ordinary ones: "ＡＢＣ １" becomes "abc 1".
 */
const plain = (text: string) => text.normalize('NFKC').toLowerCase();
/**
 * Words after the sixth are ignored. A query of nothing but spaces gives an empty list, which the
 * callers have to handle themselves.
 */
const pieces = (query: string) => plain(query).split(/\s+/).filter(Boolean).slice(0, 6);

/** Somebody types while this runs: evaluations are read only where they are searched too. */
const visibleBooks = <Column extends keyof Book>(
  { db }: Service,
  who: Member,
  columns: readonly Column[],
) =>
  db.all<Pick<Book, Column>>(
    `SELECT ${columns.join()} FROM books
     WHERE merged_into IS NULL AND (family_id IS NULL OR family_id = ?) AND title <> ?`,
    who.familyId,
    PENDING_TITLE,
  );

/** A book as a search shows it, with what a parent weighs it by. */
function foundBook({ db }: Service, who: Member, bookId: string): KnownBook {
  // The id must be that of an existing book, or reading its fields throws. The searches here pass
  // ids that they have just read.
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

/** The catalogue's books that hold every word; those whose title begins so come first. */
export function searchCatalogue(service: Service, who: Member, query: string): KnownBook[] {
  const words = pieces(query);
  // The rank of a book, or null if a word is missing. For "moon good", "Goodnight Moon" gets 1,
  // since the title holds the first word further on; for "good moon" it gets 0. A book found by
  // its author, series or ISBN alone gets 2.
  const place = (book: Pick<Book, 'title' | 'author' | 'series' | 'isbn'>) => {
    const title = plain(book.title);
    // Joining writes null as nothing, so a book without an author or series can't match the word
    // "null".
    const rest = plain([book.author, book.series, book.isbn].join(' '));
    // The test for no words comes first: without it, an empty query would match every book.
    if (!words.length || !words.every((word) => title.includes(word) || rest.includes(word))) {
      return null;
    }
    if (title.startsWith(words[0])) return 0;
    return title.includes(words[0]) ? 1 : 2;
  };
  return visibleBooks(service, who, ['id', 'title', 'author', 'series', 'isbn'])
    .flatMap((book) => {
      // Compared with null and not for truth, since 0 is the best rank.
      const at = place(book);
      return at === null ? [] : { book, at };
    })
    .sort((a, b) => a.at - b.at || a.book.title.localeCompare(b.book.title, 'zh'))
    .slice(0, MOST_KNOWN)
    .map(({ book }) => foundBook(service, who, book.id));
}

/**
 * The signature is made for this very path, so the two belong together in an answer.
 */
const coverOf = (service: Service, { key }: Entry) => {
  const cover_url = `/covers/${key}.webp`;
  return { cover_url, cover_sig: sign(service, cover_url) };
};

const themesOf = ({ themes = [] }: Entry) => themes.flat().join(' ');

/** What bookshops and public catalogues have and this one lacks. */
export function searchOutside(service: Service, who: Member, query: string): FoundBook[] {
  // Another family's own books aren't among these, so a title that only they have is still offered
  // here.
  const known = new Set(visibleBooks(service, who, ['isbn']).map(({ isbn }) => isbn));
  const words = pieces(query);
  return outsideBooks
    .filter((entry) => {
      const text = plain([entry.title, entry.author, themesOf(entry)].join(' '));
      // An empty list of words would pass "every" and bring up all outside books. Entries from
      // "ai" are left out here, but not in the search by meaning.
      return entry.from !== 'ai' && words.length > 0 && words.every((word) => text.includes(word));
    })
    .filter((entry) => !known.has(isbnOf(entry)))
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

/** The words that mean something; a Chinese one has at least two signs. */
export function meanings(text: string): string[] {
  // Words of one sign, such as "书" or "a", drop out below, so a query made of them alone has no
  // meanings.
  const segments = new Intl.Segmenter('zh', { granularity: 'word' }).segment(plain(text));
  return [...segments]
    .filter(({ isWordLike, segment }) => isWordLike && segment.length > 1)
    .map(({ segment }) => segment);
}

/** Chinese runs on; an English word isn't found in the middle of another. */
export const says = (text: string, word: string): boolean =>
  text.includes(word) &&
  (!/^\p{Script=Latin}/u.test(word) || ` ${text}`.search(`[^a-z]${word}`) >= 0);

/** Books that are about what somebody asks for, wherever they are. */
export function searchByMeaning(
  service: Service,
  who: Member,
  { query, exclude, limit }: { query: string; exclude: string[]; limit: number },
): FoundBook[] {
  // One or two words need one match, three or more need two. With no words the threshold is still
  // 1, which no book reaches with its 0 points.
  const asked = meanings(query);
  // A single word of many, as "our", is no answer.
  const enough = Math.min(2, Math.max(1, Math.ceil(asked.length / 2)));
  // Whole titles are compared, so a subtitle or other punctuation makes a different title.
  const skipped = new Set(exclude.map(plain));
  const points = (text: string) => {
    // Folded to small letters, which the check for the beginning of a Latin word relies on.
    const about = plain(text);
    return asked.filter((word) => says(about, word)).length;
  };

  const books = visibleBooks(service, who, ['id', 'title', 'author', 'isbn', 'insight']);
  const known = books.map((book) => ({
    points: points([book.title, book.author, book.insight].join(' ')),
    title: book.title,
    // A function, so that the further queries for a book run only if it makes it into the answer.
    found: () => ({ ...foundBook(service, who, book.id), known: true }),
  }));
  // Keeps a book that the catalogue has from appearing a second time as an outside one.
  const isbns = new Set(books.map(({ isbn }) => isbn));
  const elsewhere = outsideBooks
    .filter((entry) => !isbns.has(isbnOf(entry)))
    .map((entry) => ({
      points: points(
        [entry.title, entry.author, themesOf(entry), ...(entry.summary ?? [])].join(' '),
      ),
      title: entry.title,
      found: () => ({
        isbn: isbnOf(entry),
        title: entry.title,
        author: entry.author,
        publisher: entry.publisher,
        ...coverOf(service, entry),
        listen_age: insightOf(entry)?.listen_age ?? null,
        known: false,
      }),
    }));
  // Sorting keeps the order of equals, so with the same points an outside book comes before a
  // known one.
  return [...elsewhere, ...known]
    .filter((one) => one.points >= enough && !skipped.has(plain(one.title)))
    .sort((a, b) => b.points - a.points)
    .slice(0, limit)
    .map(({ found }) => found());
}
