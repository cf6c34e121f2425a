import { type ImportCounts } from '@/api/wire/imports';
import { normWork } from '@/lib/same-work';

import { bringHome } from '../books/bring-home';
import { type Book, getBook, HERE, insertBook, isNameless, updateBook } from '../books/catalogue';
import { startEvaluation } from '../books/evaluation/evaluation';
import { noteFact } from '../books/facts';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { bringIn, complete, lookUpIsbn } from '../books/identify/identify';
import { askOutside, isAskedFor } from '../books/outside/outside-books';
import { noteSeenIsbn, ownCopy } from '../books/same-book/merge-books';
import { isTitled } from '../books/same-title';
import { partsOf } from '../books/set-parts';
import { atHome, onShelf, shelfRow, shelve, titledAtHome } from '../books/shelf';
import { titleKey } from '../books/title-keys';
import { type Endings, startLater } from '../core/later';
import { newId, type Service } from '../core/service';
import { inChinese } from './pinyin-titles';
import { type FindSeries, type Series } from './series';
import { type Listed } from './table';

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

const SOURCE = 'xiaohuasheng';
const LOOKUP_MS = 15_000;
/** Books are looked up one after another. */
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
  /** The book, or the set that the user has chosen. */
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

/** Why a book that the family has had is asked about. */
const LEFT = new Set(['away', 'removed']);

const isIsbn = (code: string) => /^(\d{13}|\d{9}[\dX])$/.test(code);

/** Titles of one book may differ in their subtitle. */
function isSameTitle(listed: string | null, book: Pick<Book, 'title' | 'isbn'>): boolean {
  const [one, other] = [normWork(listed), normWork(book.title)];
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
      // The user has said that the number leads to another book.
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
    if (!book) return verdict('lookup');
    if (others.length > 0) return verdict('check', 'ambiguous');
    const parts = partsOf(service.db, familyId, book.id);
    if (parts.length > 0) return verdict(isComplete(parts) ? 'have' : 'match', 'set', book.id);
    if (!isNameless(book) && !isSameTitle(title, book)) {
      return verdict('check', 'title', book.id);
    }
    return judgeBook(service, familyId, book.id);
  };
}

/** The sets that a line may mean. */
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

/** What the other app knew of the book's reading. */
function noteRead(service: Service, familyId: string, { is_read }: Row, book_id: string): void {
  if (is_read) noteFact(service, familyId, { book_id, field: 'read_before', value: SOURCE });
}

/** The very number that the list has is at home. */
function noteCopy(service: Service, familyId: string, row: Row, bookId: string): void {
  noteSeenIsbn(service, familyId, bookId, cleanIsbn(row.isbn ?? ''));
  noteRead(service, familyId, row, bookId);
}

/**
 * A barcode that was scanned and that nobody knows gets its name from the list, and pinyin its signs, for this
 * family. The book is known under the id that comes back.
 */
function nameBook(
  service: Service,
  familyId: string,
  { title, author }: Row,
  listed: string,
): string {
  // It may have turned out to be another one.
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

/** A file may list a book twice: only the first line brings it. */
export function shelveRow(service: Service, familyId: string, row: Row, listed: string): void {
  const bookId = nameBook(service, familyId, row, listed);
  const isHome = onShelf(service.db, familyId, bookId);
  bringHome(service, { familyId }, bookId);
  noteCopy(service, familyId, row, bookBehind(service, familyId, bookId));
  settle(service, row, verdict(isHome ? 'have' : 'shelved', null, bookId));
}

/** Shelves what can be, and starts to look for the rest. */
export function takeOver(service: Service, familyId: string, rows: Row[], find: FindSeries): void {
  // What the family has or had is noted first: another edition on the list would take its place.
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
      startLater(service, 'import-row', row.id, LOOKUP_MS + at * NEXT_MS);
      askOutside(service, cleanIsbn(row.isbn ?? ''), 'import-row', row.id);
    });
}

/** What nobody else knows comes in as the list calls it, as the family's own. */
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
  // An answer may come when nobody waits for it any more.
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
  // A number that leads to a doubtful book is borne out by the title beside it.
  if (found && !(isSameTitle(row.title, { ...found.told, isbn }) && (found.sure || row.title))) {
    return void settle(service, row, verdict('check', 'found'));
  }
  const bookId = found
    ? bringIn(service, familyId, isbn)!
    : ownBook(service, familyId, isbn, { title: row.title!, author: row.author });
  const now = judgeBook(service, familyId, bookId);
  // The family may have had it since, and given it away.
  if (now.state === 'check') settle(service, row, now);
  else shelveRow(service, familyId, row, bookId);
}

export const IMPORT_ENDINGS: Endings = { 'import-row': endLookup };

/**
 * Shelves the books of a set. Those that the family has taken off its shelf are asked about one by
 * one.
 */
export function takeSeries(service: Service, familyId: string, row: Row, set: Series): void {
  const { db } = service;
  const children: Record<string, number> = { shelved: 0, have: 0, lookup: 0, check: 0, failed: 0 };
  const asked = `SELECT 1 FROM import_rows WHERE import_id = ? AND book_id = ? AND state = 'check'`;
  const members = set.members.map((book) => ({
    ...book,
    ...judgeBook(service, familyId, book.id),
  }));
  // The box itself comes as if it had been scanned; one that had left stays away, and so does an empty one.
  const isNew = getBook(db, set.id)?.kind === 'set' && !shelfRow(db, familyId, set.id);
  const isEmpty = members.every(({ state }) => state === 'check');
  if (isNew && !isEmpty) bringHome(service, { familyId }, set.id, true);
  for (const { id, title, isbn, state: found, reason } of members) {
    // A line of its own asks about it.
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
