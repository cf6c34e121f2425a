import { type CatalogueBook } from '@/api/wire/books';
import { ANY_EDITION, isAnyEdition, PENDING_TITLE } from '@/lib/book-title';
import { notForKids } from '@/lib/text-form';

import { type Insight } from '../catalogue/books';
import { type Db } from '../core/database';
import { nextRev } from '../core/rows';
import { newId, type Service } from '../core/service';
import { buyLinksOf } from './bookstore';
import { keysOf } from './title-keys';

export const isNameless = ({ title }: Pick<Book, 'title'>) => title === PENDING_TITLE;

/** A book as the service knows it. It is everybody's, unless `family_id` says whose it is. */
export type Book = {
  id: string;
  family_id: string | null;
  isbn: string | null;
  title: string;
  /** The title in letters and digits alone, so that an index finds it however it is written. */
  title_key: string | null;
  /** The same key without the series' name, where the title begins with one. */
  part_key: string | null;
  author: string | null;
  publisher: string | null;
  translator: string | null;
  cover_url: string | null;
  meta_source: string | null;
  insight: string | null;
  /** An evaluation that is kept back until somebody asks for it. */
  waiting: string | null;
  ai_status: string;
  /** Why there is no name or evaluation. */
  ai_error: string | null;
  /** A title that the family may confirm. */
  proposal: string | null;
  kind: string;
  parent_id: string | null;
  volume_no: number | null;
  text_form: string | null;
  pages: number | null;
  price: string | null;
  pubdate: string | null;
  producer: string | null;
  printed_isbn: string | null;
  isbn_shared: number;
  audience: string | null;
  series: string | null;
  series_no: number | null;
  work: string | null;
  levels: string | null;
  merged_into: string | null;
  /** Who has scanned a book whose name is looked for. Its evaluation will be their contribution. */
  scanned_by: string | null;
  rev: number;
  /** The revision that last set title, author or publisher; null in books from an older data file. */
  named_rev: number | null;
};

export const BOOKS_SCHEMA = `
CREATE TABLE IF NOT EXISTS books (
  id TEXT PRIMARY KEY,
  family_id TEXT,
  isbn TEXT,
  title TEXT NOT NULL,
  title_key TEXT,
  part_key TEXT,
  author TEXT,
  publisher TEXT,
  translator TEXT,
  cover_url TEXT,
  meta_source TEXT,
  insight TEXT,
  waiting TEXT,
  ai_status TEXT NOT NULL DEFAULT 'none',
  ai_error TEXT,
  proposal TEXT,
  kind TEXT NOT NULL DEFAULT 'single',
  parent_id TEXT,
  volume_no INTEGER,
  text_form TEXT,
  pages INTEGER,
  price TEXT,
  pubdate TEXT,
  producer TEXT,
  printed_isbn TEXT,
  isbn_shared INTEGER NOT NULL DEFAULT 0,
  audience TEXT,
  series TEXT,
  series_no INTEGER,
  work TEXT,
  levels TEXT,
  merged_into TEXT,
  scanned_by TEXT,
  rev INTEGER NOT NULL,
  named_rev INTEGER
);
CREATE INDEX IF NOT EXISTS books_isbn ON books (isbn);
CREATE INDEX IF NOT EXISTS books_printed_isbn ON books (printed_isbn);
CREATE INDEX IF NOT EXISTS books_parent ON books (parent_id);
CREATE INDEX IF NOT EXISTS books_series ON books (series);
CREATE INDEX IF NOT EXISTS books_series_by ON books (author, series) WHERE series IS NOT NULL;
CREATE INDEX IF NOT EXISTS books_work ON books (work);
CREATE INDEX IF NOT EXISTS books_title ON books (title);
CREATE INDEX IF NOT EXISTS books_title_key ON books (title_key, family_id);
CREATE INDEX IF NOT EXISTS books_part_key ON books (part_key, family_id) WHERE part_key IS NOT NULL;
CREATE INDEX IF NOT EXISTS books_cover ON books (cover_url);
CREATE INDEX IF NOT EXISTS books_merged ON books (merged_into) WHERE merged_into IS NOT NULL;
CREATE TABLE IF NOT EXISTS known_books (
  family_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  rev INTEGER NOT NULL,
  PRIMARY KEY (family_id, book_id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS known_books_rev ON known_books (family_id, rev);
CREATE INDEX IF NOT EXISTS known_books_book ON known_books (book_id);
CREATE TABLE IF NOT EXISTS book_tombstones (rev INTEGER PRIMARY KEY, book_id TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS book_aliases (
  family_id TEXT NOT NULL,
  client_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  -- NULL if a phone has made up the client_id offline. Otherwise that is the id of a shared book, and
  -- at this revision, the family's phones learn which book they have in its place.
  rev INTEGER,
  PRIMARY KEY (family_id, client_id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS book_aliases_book ON book_aliases (book_id);
CREATE INDEX IF NOT EXISTS book_aliases_shared ON book_aliases (client_id) WHERE rev IS NOT NULL;
`;

const keyed = ({ title }: Partial<Book>) => (title === undefined ? {} : keysOf(title));

/** The volumes of a box for adults are for adults, too. */
export function fromBox(db: Db, { parent_id: boxId }: Partial<Book>): Partial<Book> {
  const audience = boxId ? getBook(db, boxId)?.audience : null;
  return notForKids(audience) ? { audience } : {};
}

export function insertBook(service: Service, book: Partial<Book> & { title: string }): Book {
  const { db } = service;
  const rev = nextRev(db);
  const row: Record<string, string | number | null> = {
    named_rev: rev,
    ...book,
    ...fromBox(db, book),
    ...keyed(book),
    id: book.id ?? newId(service),
    rev,
  };
  const names = Object.keys(row);
  db.run(
    `INSERT INTO books (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
    ...names.map((name) => row[name]),
  );
  return getBook(db, row.id as string)!;
}

export const getBook = (db: Db, id: string) => db.get<Book>('SELECT * FROM books WHERE id = ?', id);

/** Whether the service has made the book up. Then its catalogue is right, whatever a family says. */
export const isInvented = ({ meta_source }: Pick<Book, 'meta_source'>): boolean =>
  meta_source === 'catalog';
export { ANY_EDITION, isAnyEdition };

/**
 * Stands in `family_id` of the invented books where the service doesn't offer them to families. Guests,
 * who look around without an account, still get them.
 */
export const GUESTS = 'guests';
/**
 * Books that a family may have: everybody's, its own, and those for guests, which a phone may have got
 * while they were offered. Here and below, the family's id is the query's first value.
 */
export const MAY_HAVE = `(books.family_id IS NULL OR books.family_id IN ('${GUESTS}', ?1))`;
/** Whether the family has another book in place of this one, such as its own copy. */
const IS_ANOTHER = `EXISTS (
  SELECT 1 FROM book_aliases a WHERE a.family_id = ?1 AND a.client_id = books.id)`;
/** A book of the family that was read off a cover, or found by its title: it may be the wrong one. */
const IS_GUESSED = `books.family_id IS ?1
  AND IFNULL(books.meta_source, '') IN ('cover_ai', '${ANY_EDITION}')`;
const IS_KEPT = `EXISTS (
  SELECT 1 FROM known_books k WHERE k.family_id = ?1 AND k.book_id = books.id)`;
/**
 * Whether a shared book has the ISBN of a named book of the family's own, which is then found in its
 * place. The shared book is found again if the user has refused the family's own book (`refused`), or
 * has taken that book off the shelf as a mistake.
 */
const isOthers = (refused: string) => `books.family_id IS NULL AND EXISTS (
  SELECT 1 FROM books own
  WHERE own.isbn = books.isbn AND own.family_id = ?1 AND own.id IS NOT ${refused}
    AND own.merged_into IS NULL AND own.title <> '${PENDING_TITLE}'
    AND EXISTS (SELECT 1 FROM rows r WHERE r.book_id = own.id AND r.family_id = ?1)
    AND NOT EXISTS (SELECT 1 FROM rows r WHERE r.book_id = own.id AND r.family_id = ?1
      AND r.tab = 'family_books' AND r.deleted = 1 AND r.data ->> 'away_reason' IS NULL))`;
export const hereWithout = (
  refused: string,
) => `merged_into IS NULL AND ${MAY_HAVE} AND NOT ${IS_ANOTHER}
  AND (NOT (books.family_id IS '${GUESTS}' OR ${IS_GUESSED} OR ${isOthers(refused)}) OR ${IS_KEPT})`;
/**
 * The books that a family may find. Invented books that aren't offered, guesses, and shared books with
 * the ISBN of one of the family's own are found only if the family knows them already (`known_books`).
 */
export const HERE = hereWithout('NULL');

/**
 * Finds a book by an id that a phone has sent, in a request or in a row. Such an id may be that of
 * another family's own book, of which this family must learn nothing.
 */
export const bookFor = (db: Db, familyId: string, id: string) =>
  db.get<Book>(`SELECT * FROM books WHERE ${MAY_HAVE} AND id = ?`, familyId, id);

export const NAMES = ['title', 'author', 'publisher'] as const;

/** Changes a book and brings it to every family that knows it. */
export function updateBook(db: Db, id: string, told: Partial<Book>): void {
  const rev = nextRev(db);
  const isNamed = NAMES.some((name) => name in told);
  const named = isNamed && { named_rev: rev };
  const before = 'audience' in told || told.parent_id ? getBook(db, id) : null;
  const boxed = before && fromBox(db, { ...before, ...told });
  const change: Partial<Book> = { ...named, ...told, ...boxed, ...keyed(told) };
  const names = Object.keys(change) as (keyof Book)[];
  db.run(
    `UPDATE books SET ${names.map((name) => `${name} = ?`).join(', ')}, rev = ? WHERE id = ?`,
    ...names.map((name) => change[name] ?? null),
    rev,
    id,
  );
  db.run('UPDATE known_books SET rev = ? WHERE book_id = ?', rev, id);
  const { audience } = change;
  if (audience === undefined || ![before?.audience, audience].some(notForKids)) return;
  const volumes = 'SELECT id FROM books WHERE parent_id = ? AND audience IS NOT ?';
  for (const volume of db.all<Pick<Book, 'id'>>(volumes, id, audience)) {
    updateBook(db, volume.id, { audience });
  }
}

/**
 * Sends a book to a family from now on, with the set it belongs to and that set's volumes, so
 * that the app needs no request to show which volumes are missing.
 */
export function makeKnown(db: Db, familyId: string, bookId: string): void {
  const known = 'SELECT 1 FROM known_books WHERE family_id = ? AND book_id = ?';
  if (db.get(known, familyId, bookId)) return;
  const may = `SELECT id, kind, parent_id FROM books WHERE ${MAY_HAVE} AND NOT ${IS_ANOTHER}`;
  const book = db.get<Book>(`${may} AND id = ?`, familyId, bookId);
  if (!book) return;
  const set = book.kind === 'set' ? book.id : book.parent_id;
  const others = set ? db.all<Book>(`${may} AND (id = ?2 OR parent_id = ?2)`, familyId, set) : [];
  const rev = nextRev(db);
  for (const id of new Set([bookId, ...others.map((other) => other.id)])) {
    db.run(
      'INSERT OR IGNORE INTO known_books (family_id, book_id, rev) VALUES (?, ?, ?)',
      familyId,
      id,
      rev,
    );
  }
}

export const insightIn = ({ insight }: Pick<Book, 'insight'>): Insight | null =>
  insight ? JSON.parse(insight) : null;

/** A book as the app gets it, in answers and with a sync. */
export function wireBook(book: Book): CatalogueBook {
  const {
    family_id,
    title_key,
    part_key,
    waiting,
    proposal,
    series_no,
    work,
    levels,
    merged_into,
    scanned_by,
    named_rev,
    ...wire
  } = book;
  return {
    ...wire,
    insight: insightIn(book),
    buy_links: buyLinksOf(book.id),
  };
}
