import { type ImportCounts } from '@/api/wire/imports';
import { lettersOf } from '@/lib/same-work';

import { bringHome } from '../books/bring-home';
import { type Book, getBook, HERE, insertBook, isNameless, updateBook } from '../books/catalogue';
import { startEvaluation } from '../books/evaluation/evaluation';
import { lastSaid, noteFact } from '../books/facts';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { bringIn, complete, isSearchable, lookUpIsbn } from '../books/identify/identify';
import { askOutside, isAskedFor, mayKnow } from '../books/outside/outside-books';
import { noteSeenIsbn, ownCopy } from '../books/same-book/merge-books';
import { isTitled } from '../books/same-title';
import { partsOf } from '../books/set-parts';
import { atHome, onShelf, shelfRow, shelve, titledAtHome, wasRead } from '../books/shelf';
import { titleKey } from '../books/title-keys';
import { type Endings, startLater } from '../core/later';
import { newId, type Service } from '../core/service';
import { inChinese } from './pinyin-titles';
import { type FindSeries, type Series } from './series';
import { type Listed, refuse } from './table';

export const ROWS_SCHEMA = `
CREATE TABLE IF NOT EXISTS import_rows (
  id TEXT PRIMARY KEY,
  import_id TEXT NOT NULL,
  row_no INTEGER NOT NULL,
  title TEXT,
  author TEXT,
  isbn TEXT,
  state TEXT NOT NULL,
  reason TEXT,
  book_id TEXT,
  is_read INTEGER NOT NULL DEFAULT 0,
  children TEXT
);
CREATE INDEX IF NOT EXISTS import_rows_import ON import_rows (import_id, row_no);
`;

/** What a list is called: one program's files begin with 图书清单, all others go by their names. */
export const sourceOf = (filename: string | null): string =>
  !filename || filename.startsWith('图书清单') ? 'xiaohuasheng' : filename;

const LOOKUP_MS = 15_000;
/** Books are looked up one after another, with this many milliseconds between them. */
const NEXT_MS = 120;

export type Row = {
  id: string;
  import_id: string;
  row_no: number;
  title: string | null;
  author: string | null;
  isbn: string | null;
  state: string;
  reason: string | null;
  /** The book or set that the line stands for, or may stand for while the user has to decide. */
  book_id: string | null;
  is_read: number;
  /** What became of the books that a series stands for, as JSON. */
  children: string | null;
};

export type Verdict = Pick<Row, 'state' | 'reason' | 'book_id'>;

const verdict = (state: string, reason: string | null = null, book_id: string | null = null) => ({
  state,
  reason,
  book_id,
});

/** Reasons that are given for lines that may stand for several books. */
export const SERIES = new Set(['series', 'series_pick', 'set']);
/** Reasons for asking about a listed book: the family has had it, and it has left the shelf. */
const LEFT = new Set(['away', 'removed']);

const isIsbn = (code: string) => /^(\d{13}|\d{9}[\dX])$/.test(code);

/** Titles of one book may differ in their subtitle. */
function isSameTitle(listed: string | null, book: Pick<Book, 'title' | 'isbn'>): boolean {
  const [one, other] = [lettersOf(listed ?? ''), lettersOf(book.title)];
  return !listed || one.includes(other) || other.includes(one) || !!inChinese(listed, book);
}

/** Whether a book that wasn't imported has come onto the shelf since. */
export function isHomeNow(
  service: Service,
  familyId: string,
  { title, isbn, reason }: Pick<Row, 'title' | 'isbn' | 'reason'>,
): boolean {
  const code = cleanIsbn(isbn ?? '');
  const numbered = code ? booksByIsbn(service, familyId, code) : [];
  const key = titleKey(title ?? '');
  return (
    numbered
      // If the user has said that this number leads to another book, the title must agree as well.
      .filter((book) => reason !== 'rejected' || isSameTitle(title, book))
      .some(({ id }) => onShelf(service.db, familyId, id)) ||
    Boolean(key && titledAtHome(service.db, familyId, key).length > 0)
  );
}

/** What is to be done with a book that the catalogue has. */
function judgeBook(service: Service, familyId: string, bookId: string): Verdict {
  const home = atHome(service, familyId, bookId);
  if (home === 'shelf') return verdict('have', null, bookId);
  return home ? verdict('check', home, bookId) : verdict('match', null, bookId);
}

/** Says what is to be done with each line of a file. */
export function judge(service: Service, familyId: string, series: FindSeries) {
  const isComplete = (members: Series['members']) =>
    members.length > 0 && members.every(({ id }) => atHome(service, familyId, id) === 'shelf');
  const editions = `SELECT COUNT(*) AS n FROM books WHERE ${HERE} AND title = ?`;
  return ({ title, isbn }: Listed): Verdict => {
    const code = cleanIsbn(isbn);
    if (!code) {
      const [set, ...others] = series(title);
      if (others.length > 0) return verdict('check', 'series_pick');
      if (set) return isComplete(set.members) ? verdict('have') : verdict('check', 'series');
      const { n } = service.db.get<{ n: number }>(editions, familyId, title)!;
      return verdict('failed', n > 1 ? 'many_editions' : 'no_isbn');
    }
    if (!isIsbn(code)) return verdict('failed', 'bad_isbn');
    const numbered = booksByIsbn(service, familyId, code);
    // Volumes may share a number: then only the title tells them apart.
    const same = numbered.filter(isTitled(title));
    const [book, ...others] = same.length > 0 ? same : numbered;
    // A book that the list gives no title can only come in if somebody can be asked for it.
    const isAskable = () =>
      isSearchable(service, { isbn: code, printed_isbn: null }) || mayKnow(service, code);
    if (!book) return title || isAskable() ? verdict('lookup') : verdict('failed', 'not_found');
    if (others.length > 0) return verdict('check', 'ambiguous');
    const parts = partsOf(service.db, familyId, book.id);
    if (parts.length > 0) return verdict(isComplete(parts) ? 'have' : 'match', 'set', book.id);
    if (!isNameless(book) && !isSameTitle(title, book)) {
      return verdict('check', 'title', book.id);
    }
    return judgeBook(service, familyId, book.id);
  };
}

/** The sets and series that a line may mean. */
export function seriesOf(
  service: Service,
  familyId: string,
  { reason, title, book_id }: Row,
  find: FindSeries,
): Series[] {
  const { db } = service;
  const bookId = book_id && bookBehind(service, familyId, book_id);
  if (reason !== 'set') return find(title ?? '').filter(({ id }) => !bookId || id === bookId);
  const set = bookId && getBook(db, bookId);
  if (!set) return [];
  return [{ id: set.id, title: set.title, members: partsOf(db, familyId, set.id) }];
}

const settle = ({ db }: Service, row: Row, { state, reason, book_id }: Verdict) =>
  db.run(
    'UPDATE import_rows SET state = ?, reason = ?, book_id = ? WHERE id = ?',
    ...[state, reason, book_id, row.id],
  );

export const rejectRow = (service: Service, row: Row) =>
  settle(service, row, verdict('failed', 'rejected', row.book_id));

/** Shelves what the user has agreed to; `choice` is its id if the line may stand for several. */
export function confirmRow(
  service: Service,
  familyId: string,
  row: Row,
  choice: string | null,
  find: FindSeries,
): void {
  if (SERIES.has(row.reason ?? '')) {
    const sets = seriesOf(service, familyId, row, find);
    const set = row.reason === 'series_pick' ? sets.find(({ id }) => id === choice) : sets[0];
    if (!set) throw refuse('bad_pick');
    return takeSeries(service, familyId, row, set);
  }
  const code = cleanIsbn(row.isbn ?? '');
  if (row.reason === 'ambiguous') {
    const book = booksByIsbn(service, familyId, code ?? '').find(({ id }) => id === choice);
    if (!book) throw refuse('bad_pick');
    return shelveRow(service, familyId, row, book.id);
  }
  const bookId = row.book_id ?? (code && bringIn(service, familyId, code));
  if (!bookId) throw refuse('row_gone', 409);
  shelveRow(service, familyId, row, bookId);
}

/**
 * Notes that the book was read before the import, if this list is the first to say so. Of a book that
 * is in the log, the log tells more. The family's own table, for example, calls all such books read.
 */
function noteRead(service: Service, familyId: string, row: Row, book_id: string): void {
  const field = 'read_before';
  if (!row.is_read || wasRead(service.db, familyId, book_id)) return;
  if (lastSaid(service, familyId, book_id, field)) return;
  const list = 'SELECT filename FROM imports WHERE id = ?';
  const { filename } = service.db.get<{ filename: string | null }>(list, row.import_id)!;
  noteFact(service, familyId, { book_id, field, value: sourceOf(filename) });
}

/** Notes that the family's copy has the listed ISBN, and that it was read if the list says so. */
function noteCopy(service: Service, familyId: string, row: Row, bookId: string): void {
  noteSeenIsbn(service, familyId, bookId, cleanIsbn(row.isbn ?? ''));
  noteRead(service, familyId, row, bookId);
}

/**
 * Takes a book's title from the list, for this family, if the book has none yet or one in pinyin.
 * Returns the id that the book has afterwards.
 */
function nameBook(
  service: Service,
  familyId: string,
  { title, author }: Row,
  listed: string,
): string {
  // After the file was read, the book may have turned out to be another one.
  const bookId = bookBehind(service, familyId, listed);
  const book = getBook(service.db, bookId);
  if (!title || !book) return bookId;
  const chinese = inChinese(title, book);
  if (chinese) return ownCopy(service, familyId, book, { title: chinese }).id;
  if (isNameless(book)) {
    const named = { title, author: book.author ?? author, ai_status: 'none', ai_error: null };
    updateBook(service.db, bookId, named);
    startEvaluation(service, bookId);
  }
  return bookId;
}

/** Puts a listed book on the shelf. If a file lists it twice, only the first line counts as new. */
function shelveRow(service: Service, familyId: string, row: Row, listed: string): void {
  const bookId = nameBook(service, familyId, row, listed);
  const isHome = onShelf(service.db, familyId, bookId);
  bringHome(service, { familyId }, bookId);
  noteCopy(service, familyId, row, bookBehind(service, familyId, bookId));
  settle(service, row, verdict(isHome ? 'have' : 'shelved', null, bookId));
}

/** Shelves the books that need no question, and starts to look up the unknown ones. */
export function takeOver(service: Service, familyId: string, rows: Row[], find: FindSeries): void {
  for (const row of rows) {
    if (row.state !== 'have' || !row.is_read) continue;
    // The list may name a box or series that is complete at home. Then all its books were read.
    const [set] = seriesOf(service, familyId, row, find);
    for (const { id } of set?.members ?? []) noteRead(service, familyId, row, id);
  }
  // If the family has added a book by its title alone, it may be any edition. Another edition on the
  // list would then take its place. So the ISBNs of books that the family has or had are noted first.
  for (const row of rows) {
    if (!row.book_id) continue;
    if (row.state === 'have') {
      noteCopy(service, familyId, row, nameBook(service, familyId, row, row.book_id));
    } else if (LEFT.has(row.reason ?? '')) {
      noteSeenIsbn(service, familyId, row.book_id, cleanIsbn(row.isbn ?? ''));
    }
  }
  for (const row of rows) {
    if (!row.book_id || row.state !== 'match') continue;
    if (row.reason === 'set') {
      takeSeries(service, familyId, row, seriesOf(service, familyId, row, find)[0]);
    } else shelveRow(service, familyId, row, row.book_id);
  }
  rows
    .filter(({ state }) => state === 'lookup')
    .forEach((row, at) => {
      const isbn = cleanIsbn(row.isbn ?? '');
      // Without a search there is nothing to wait for, and the books only keep the order of the list.
      const isSought = isSearchable(service, { isbn, printed_isbn: null });
      startLater(service, 'import-row', row.id, isSought ? LOOKUP_MS + at * NEXT_MS : at);
      askOutside(service, isbn, 'import-row', row.id);
    });
}

/** The book for an ISBN that no search has found: one of the family's own, titled as in the list. */
function ownBook(
  service: Service,
  family_id: string,
  isbn: string,
  { title, author }: Pick<Book, 'title' | 'author'>,
): string {
  const numbered = booksByIsbn(service, family_id, isbn);
  const known = numbered.find(isTitled(title)) ?? numbered.find(isNameless);
  return (known ?? insertBook(service, { family_id, isbn, title, author })).id;
}

function endLookup(service: Service, rowId: string): void {
  const { db } = service;
  const row = db.get<Row>('SELECT * FROM import_rows WHERE id = ?', rowId);
  const import_ = 'SELECT family_id FROM imports WHERE id = ?';
  const familyId = row && db.get<{ family_id: string }>(import_, row.import_id)?.family_id;
  if (!row || !familyId) return;
  const isbn = cleanIsbn(row.isbn!)!;
  const found = lookUpIsbn(service, { isbn, printed_isbn: null });
  // Open Library may answer when this line is settled already. Then the answer only adds what the
  // book lacks.
  if (row.state !== 'lookup' && row.reason !== 'not_found') {
    const book = row.book_id && getBook(db, bookBehind(service, familyId, row.book_id));
    if (found && book && isSameTitle(book.title, { ...found.told, isbn })) {
      complete(service, book, found.told);
    }
    return;
  }
  if (!found && isAskedFor(service, isbn)) {
    return startLater(service, 'import-row', rowId, LOOKUP_MS);
  }
  if (!found && !row.title) return void settle(service, row, verdict('failed', 'not_found'));
  // The book that was found is taken if it has the listed title. If the list has none, the search
  // must be sure of it. Otherwise the user is asked.
  if (found && !(isSameTitle(row.title, { ...found.told, isbn }) && (found.sure || row.title))) {
    return void settle(service, row, verdict('check', 'found'));
  }
  const bookId = found
    ? bringIn(service, familyId, isbn)!
    : ownBook(service, familyId, isbn, { title: row.title!, author: row.author });
  const now = judgeBook(service, familyId, bookId);
  // The family may have had the book, and given it away. Then the user is asked as well.
  if (now.state === 'check') settle(service, row, now);
  else shelveRow(service, familyId, row, bookId);
}

export const IMPORT_ENDINGS: Endings = { 'import-row': endLookup };

/**
 * Shelves the books of a set or series. Those that the family has taken off its shelf are asked
 * about one by one.
 */
function takeSeries(service: Service, familyId: string, row: Row, set: Series): void {
  const { db } = service;
  const children: Record<string, number> = { shelved: 0, have: 0, lookup: 0, check: 0, failed: 0 };
  const asked = `SELECT 1 FROM import_rows WHERE import_id = ? AND book_id = ? AND state = 'check'`;
  const members = set.members.map((book) => ({
    ...book,
    ...judgeBook(service, familyId, book.id),
  }));
  // A new box comes home as if it had been scanned. A box that has left the shelf stays away, and
  // so does one whose volumes all have to be asked about.
  const isNew = getBook(db, set.id)?.kind === 'set' && !shelfRow(db, familyId, set.id);
  const isEmpty = members.every(({ state }) => state === 'check');
  if (isNew && !isEmpty) bringHome(service, { familyId }, set.id, true);
  for (const { id, title, isbn, state: found, reason } of members) {
    // Another line of this import already asks about the book.
    if (found === 'check' && db.get(asked, row.import_id, id)) continue;
    const state = found === 'match' ? 'shelved' : found;
    if (state === 'shelved') shelve(service, { familyId }, id);
    if (state !== 'check') noteRead(service, familyId, row, id);
    children[state] += 1;
    if (state === 'have') continue;
    insertRow(db, { ...row, id: newId(service), title, isbn, state, reason, book_id: id });
  }
  settle(service, row, verdict('expanded', row.reason, set.id));
  db.run('UPDATE import_rows SET children = ? WHERE id = ?', JSON.stringify(children), row.id);
}

export const insertRow = (db: Service['db'], row: Omit<Row, 'children'>) =>
  db.run(
    `INSERT INTO import_rows (id, import_id, row_no, title, author, isbn, state, reason, book_id, is_read)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ...[row.id, row.import_id, row.row_no, row.title, row.author, row.isbn],
    ...[row.state, row.reason, row.book_id, row.is_read],
  );

export const countsOf = (rows: Row[]): ImportCounts & { shelved: number } => {
  const count = (state: string) => rows.filter((row) => row.state === state).length;
  return {
    match: count('match'),
    lookup: count('lookup'),
    check: count('check'),
    have: count('have'),
    failed: count('failed'),
    shelved: count('shelved'),
  };
};
