import { PENDING_TITLE } from '@/lib/book-title';

import { startLater } from '../../core/later';
import { type OpenLibrary, type Service } from '../../core/service';
import { type Book, getBook } from '../catalogue';
import { findUnlistedEntry } from '../find-unlisted-entry';
import {
  askByIsbn,
  type FoundByIsbn,
  isRealIsbn,
  type RealBook,
  type SaidOfWork,
} from './open-library';
import { covers } from './outside-covers';
import { outsideWork } from './outside-work';
import { inTurn } from './requests';

/**
 * `outside_books` keeps what Open Library has said of each number. Without a `book`, Open Library
 * knew none at the time `at`. `picture` is a cover that has yet to be fetched, the highest `at` first.
 * `outside_questions` has the numbers that are still to be asked for. `kind` and `about` name the
 * task that waits for the answer, as for `startLater`.
 */
export const OUTSIDE_BOOKS_SCHEMA = `
CREATE TABLE IF NOT EXISTS outside_books (
  isbn TEXT PRIMARY KEY,
  at INTEGER NOT NULL,
  book TEXT,
  picture INTEGER,
  cover_url TEXT
);
CREATE INDEX IF NOT EXISTS outside_books_picture ON outside_books (picture)
  WHERE picture IS NOT NULL;
CREATE TABLE IF NOT EXISTS outside_questions (
  isbn TEXT NOT NULL,
  kind TEXT NOT NULL,
  about TEXT NOT NULL,
  failed INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (isbn, kind, about)
);
`;

const AT_ONCE = 40;
/**
 * A book that has failed this often is given up. By then it has been asked for alone four times,
 * since a request may also fail by chance.
 */
const TRIES = 10;
const AGAIN_MS = 5 * 60_000;
/** After a failure, this many tries follow within about a minute: most errors are over by then. */
const SOON = 5;
/**
 * Once Open Library has left questions unanswered for this long, nobody is kept waiting
 * for it any more.
 */
const PATIENCE_MS = 60_000;
/** For this long, a book that Open Library doesn't know isn't asked for again. */
const UNKNOWN_MS = 28 * 86_400_000;

type Question = { kind: string; about: string };
type Told = { at: number; book: string | null; cover_url: string | null };

const toldOf = ({ db }: Service, isbn: string | null) =>
  db.get<Told>('SELECT at, book, cover_url FROM outside_books WHERE isbn = ?', isbn);

/** What Open Library has said of the book with this barcode. */
export function realBook(service: Service, isbn: string | null) {
  const told = toldOf(service, isbn);
  if (!told?.book) return null;
  const { subjects, excerpts, ...book }: RealBook & Partial<SaidOfWork> = JSON.parse(told.book);
  const cover = told.cover_url ? { cover_url: told.cover_url } : {};
  return { ...book, ...cover, meta_source: 'openlibrary' };
}

/** Whether Open Library has the book, or the box that it comes in, among its erotica. */
export const isErotica = (service: Service, book: Pick<Book, 'isbn' | 'parent_id'>): boolean => {
  const { isbn, parent_id: boxId } = book;
  const box = boxId ? getBook(service.db, boxId) : undefined;
  return [isbn, box?.isbn ?? null].some((number) => realBook(service, number)?.audience);
};

/** What Open Library says about the work: its subjects and excerpts. */
export function saidOfWork(service: Service, isbn: string | null): SaidOfWork {
  const { subjects = [], excerpts = [] }: Partial<SaidOfWork> = JSON.parse(
    toldOf(service, isbn)?.book ?? '{}',
  );
  return { subjects, excerpts };
}

/**
 * Whether Open Library may know this number: it can be asked, and hasn't said lately that
 * no book has it.
 */
export function mayKnow(service: Service, isbn: string | null): isbn is string {
  const { now, openLibrary } = service;
  if (!openLibrary || !isRealIsbn(isbn) || findUnlistedEntry({ isbn, printed_isbn: null }))
    return false;
  const told = toldOf(service, isbn);
  return !told || Boolean(told.book) || told.at <= now() - UNKNOWN_MS;
}

/** Asks Open Library for a book. The task of this `kind` is due as soon as the answer is there. */
export function askOutside(service: Service, isbn: string | null, kind: string, about: string) {
  const { db } = service;
  if (!mayKnow(service, isbn)) return;
  if (toldOf(service, isbn)?.book) return startLater(service, kind, about, 0);
  const askNext = `INSERT INTO outside_questions (isbn, kind, about, failed)
    VALUES (?, ?, ?, 0) ON CONFLICT DO UPDATE
    SET rowid = (SELECT MAX(rowid) + 1 FROM outside_questions)`;
  db.run(askNext, isbn, kind, about);
  void questions.begin(service);
}

/** Since when Open Library has left questions unanswered. */
const unansweredSince = new WeakMap<Service, number>();

/**
 * Whether it is worth waiting for Open Library. It isn't when the service may not ask there, or
 * when Open Library has been out of order for a while.
 */
export const isReachable = (service: Service): boolean => {
  const now = service.now();
  return service.openLibrary !== null && now - (unansweredSince.get(service) ?? now) < PATIENCE_MS;
};

/** Whether Open Library may soon tell the book's name to somebody who has it in hand. */
export const mayTellSoon = (service: Service, isbn: string | null): boolean =>
  mayKnow(service, isbn) && (isReachable(service) || Boolean(toldOf(service, isbn)?.book));

/** The numbers whose answers may still come soon, as a query. */
export const askedSoon = (service: Service): string =>
  `SELECT isbn FROM outside_questions WHERE ${isReachable(service)}`;

/**
 * Whether an answer about this number may still come soon. A later one is used as well, but
 * nobody waits for it.
 */
export const isAskedFor = (service: Service, isbn: string): boolean =>
  isReachable(service) &&
  Boolean(service.db.get('SELECT 1 FROM outside_questions WHERE isbn = ?', isbn));

/**
 * The numbers to ask for next. Scans come before imported lists and are never asked for together
 * with them. The newest come first, since somebody may have that book in hand. One book may
 * spoil the answer for all, so a group that has failed is asked for in halves, until that book
 * is asked for alone.
 */
function nextQuestions({ db }: Service): string[] {
  const waiting = `SELECT isbn, MAX(kind) AS kind, MAX(failed) AS failed FROM outside_questions
    GROUP BY isbn ORDER BY MAX(kind) DESC, MAX(rowid) DESC LIMIT ${AT_ONCE}`;
  const next = db.all<{ isbn: string; kind: string; failed: number }>(waiting);
  const [first] = next;
  return next
    .filter(({ kind, failed }) => kind === first.kind && failed === first.failed)
    .slice(0, Math.floor(AT_ONCE / 2 ** first.failed) || 1)
    .map(({ isbn }) => isbn);
}

async function askForSome(service: Service, library: OpenLibrary): Promise<void> {
  const { db, now } = service;
  const isbns = nextQuestions(service);
  const start = now();
  const found = await askByIsbn(library, isbns).catch((error) => {
    unansweredSince.set(service, unansweredSince.get(service) ?? start);
    throw error;
  });
  if (library.closing.aborted) return;
  // A request for several books that brings nothing doesn't show whether Open Library works again.
  if (found || isbns.length === 1) unansweredSince.delete(service);
  // The next group is half as large as this one, also where it wasn't full.
  const halved = Math.ceil(Math.log2((2 * AT_ONCE) / isbns.length));
  const again = 'UPDATE outside_questions SET failed = MAX(failed + 1, ?) WHERE isbn = ?';
  db.transaction(() => {
    for (const isbn of isbns) {
      if (found) learn(service, isbn, found.get(isbn));
      else db.run(again, halved, isbn);
    }
    // Open Library answers, but never when it is asked for this book. The tasks that wait for the
    // book are done without an answer.
    const givenUp = 'DELETE FROM outside_questions WHERE failed >= ? RETURNING kind, about';
    for (const { kind, about } of db.all<Question>(givenUp, TRIES)) {
      startLater(service, kind, about, 0);
    }
  });
}

const isWaiting = ({ db }: Service) => db.get('SELECT 1 FROM outside_questions LIMIT 1');

const questions = outsideWork(
  AGAIN_MS,
  async (service, library) => {
    while (!library.closing.aborted && isWaiting(service)) {
      await inTurn(library, 'books', () => askForSome(service, library));
    }
  },
  SOON,
);

function learn(service: Service, isbn: string, found?: FoundByIsbn) {
  const { db, now } = service;
  const { picture = null, ...book } = found ?? {};
  const told = found ? JSON.stringify(book) : null;
  const asked = 'SELECT kind, about FROM outside_questions WHERE isbn = ?';
  const waiting = db.all<Question>(asked, isbn);
  const isListed = waiting.every(({ kind }) => kind === 'import-row');
  // Covers for an imported list come after those of scanned books.
  const at = found && isListed ? 1 : now();
  const keep = `INSERT INTO outside_books (isbn, at, book, picture, cover_url)
    VALUES (?, ?, ?, ?, NULL) ON CONFLICT DO UPDATE
    SET at = excluded.at, book = excluded.book, picture = IIF(cover_url IS NULL, excluded.picture, NULL)`;
  db.run(keep, isbn, at, told, picture);
  for (const { kind, about } of waiting) startLater(service, kind, about, 0);
  db.run('DELETE FROM outside_questions WHERE isbn = ?', isbn);
  if (picture) void covers.begin(service);
}

/**
 * Answers that an earlier version of the service has stored don't say whether the book is for adults,
 * and may lack the subjects of the work, which the model is told. Open Library is asked for these books
 * once more.
 */
const ASK_FOR_MORE = `INSERT OR IGNORE INTO outside_questions (isbn, kind, about, failed)
  SELECT isbn, 'lookup', id, 0 FROM books WHERE merged_into IS NULL AND isbn IN
    (SELECT isbn FROM outside_books WHERE book IS NOT NULL AND book -> 'audience' IS NULL)`;

/**
 * When the service starts, it goes on with the open questions, and asks again for all books
 * without a name.
 */
export function askForNameless(service: Service): void {
  const nameless = 'SELECT id, isbn FROM books WHERE title = ? AND merged_into IS NULL';
  const { db } = service;
  db.transaction(() => {
    // Open Library may have got the book since, or something was wrong when it was asked.
    db.run('DELETE FROM outside_books WHERE book IS NULL');
    db.run('UPDATE outside_questions SET failed = 0');
    db.run(ASK_FOR_MORE);
    for (const { id, isbn } of db.all<Pick<Book, 'id' | 'isbn'>>(nameless, PENDING_TITLE)) {
      askOutside(service, isbn, 'lookup', id);
    }
  });
  void questions.begin(service);
  void covers.begin(service);
}
