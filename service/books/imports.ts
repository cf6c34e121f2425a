/*
 * Brings the books of an uploaded table onto a family's shelf in two steps. Parsing judges each
 * row by its ISBN and stores the verdicts, but shelves nothing; the commit shelves the books that
 * are known and makes placeholders for those to be looked up. As a lookup may end after the
 * commit, the fate of such rows is worked out from their books at each reading. The tables imports
 * and import_rows carry the state from one request to the next.
 */
import {
  type ImportCounts,
  type ImportPreview,
  type ImportRecord,
  type ImportSummary,
} from '@/api/wire/imports';

import { type Callers, may, type Member } from '../core/callers';
import { Refusal } from '../core/refusal';
import { localTime, newId, type Service } from '../core/service';
import { type Book, getBook, insertBook, PENDING_TITLE } from './catalogue';
import { booksByIsbn, cleanIsbn } from './find-book';
import { isLookedFor, isNameless, startLookup } from './identify';
import { onShelf, shelve } from './shelf';

const MAX_BYTES = 4 * 1024 * 1024;
const MOST_ROWS = 10_000;

export const IMPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS imports (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  filename TEXT,
  created_at TEXT NOT NULL,
  committed INTEGER NOT NULL DEFAULT 0
);
CREATE TABLE IF NOT EXISTS import_rows (
  id TEXT PRIMARY KEY,
  import_id TEXT NOT NULL,
  row_no INTEGER NOT NULL,
  title TEXT,
  isbn TEXT,
  state TEXT NOT NULL,
  reason TEXT,
  book_id TEXT
);
CREATE INDEX IF NOT EXISTS import_rows_import ON import_rows (import_id, row_no);
`;

/**
 * `committed` is 0 until the rows have been taken over and 1 from then on, which keeps a repeated
 * commit from shelving them again.
 */
type Import = { id: string; family_id: string; filename: string; committed: number };
type Row = {
  id: string;
  row_no: number;
  title: string | null;
  isbn: string | null;
  /**
   * Parsing stores match, lookup, check, have or failed. A match becomes "shelved" on commit,
   * while a lookup stays stored as such, and `standing` tells how it ended.
   */
  state: string;
  reason: string | null;
  book_id: string | null;
};

const refuse = (why: string, status = 400) => new Refusal(status, `import:${why}`);

/**
 * Splits at commas, semicolons and tabs, except within quotes, where a doubled quote stands for
 * one: `a;"b,c"` gives a and b,c. An empty cell may follow at the end, which is harmless since
 * cells are read by index. Columns after the sixtieth are ignored.
 */
const cells = (line: string): string[] =>
  [...line.matchAll(/("(?:[^"]|"")*"|[^,;\t]*)(?:[,;\t]|$)/g)]
    .map(([, cell]) => cell.replace(/^"|"$/g, '').replaceAll('""', '"').trim())
    .slice(0, 60);

/** The books that a table lists, by the columns that its first line names. */
function readTable(base64: string): { title: string; isbn: string }[] {
  const bytes = Buffer.from(base64, 'base64');
  if (bytes.length === 0) throw refuse('empty');
  if (bytes.length > MAX_BYTES) throw refuse('too_big', 413);
  const [head, ...lines] = bytes
    .toString('utf8')
    .replace(/^\uFEFF/, '')
    .split(/\r?\n/)
    .filter((line) => line.trim());
  const names = cells(head).map((name) => name.toLowerCase());
  // Gives -1 for a column that is not there. One of the two is enough, and the cells of the
  // missing one are read as empty text below.
  const column = (name: RegExp) => names.findIndex((one) => name.test(one));
  const [title, isbn] = [column(/书名|title/), column(/isbn|书号/)];
  if (title < 0 && isbn < 0) throw refuse('format');
  if (lines.length === 0) throw refuse('no_rows');
  // The head is already split off, so 10,000 books are still accepted.
  if (lines.length > MOST_ROWS) throw refuse('too_many');
  return lines.map(cells).map((row) => ({ title: row[title] ?? '', isbn: row[isbn] ?? '' }));
}

/** Bringing a shelf over from another app. */
export function importRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;

  const mustTakeStock = (who: Member) => {
    if (!may(who, 'inventory')) throw refuse('no_perm', 403);
  };

  // Decides what a commit may do with a row. Only match and lookup lead to a book on the shelf; an
  // ISBN that several books share is left for the user to check.
  const judge = (who: Member, code: string): Pick<Row, 'state' | 'reason' | 'book_id'> => {
    const isbn = cleanIsbn(code);
    if (!isbn) return { state: 'failed', reason: 'no_isbn', book_id: null };
    // Stricter than a scan, which also takes numbers of eight digits.
    if (!/^(\d{13}|\d{9}[\dX])$/.test(isbn)) {
      return { state: 'failed', reason: 'bad_isbn', book_id: null };
    }
    const [book, ...others] = booksByIsbn(service, who.familyId, isbn);
    if (!book) return { state: 'lookup', reason: null, book_id: null };
    if (others.length > 0) return { state: 'check', reason: 'ambiguous', book_id: null };
    const isHome = onShelf(db, who.familyId, book.id);
    return { state: isHome ? 'have' : 'match', reason: null, book_id: book.id };
  };

  const rowsOf = (id: string) =>
    db.all<Row>('SELECT * FROM import_rows WHERE import_id = ? ORDER BY row_no', id);
  const count = (rows: Row[], state: string) => rows.filter((row) => row.state === state).length;
  const countsOf = (rows: Row[]): ImportCounts => ({
    match: count(rows, 'match'),
    lookup: count(rows, 'lookup'),
    check: count(rows, 'check'),
    have: count(rows, 'have'),
    failed: count(rows, 'failed'),
  });

  adult.get<{ max_bytes: number }>('/import/config', () => ({ max_bytes: MAX_BYTES }));
  adult.post('/import/reject', () => {});

  adult.upload<ImportPreview>('/import/parse', ({ who, body }) => {
    mustTakeStock(who);
    // Base64 takes four characters for three bytes, so a file of 4 MiB needs about 5.6 million,
    // well within this limit. readTable then measures the decoded bytes exactly.
    const table = readTable(body.text('data_b64', MAX_BYTES * 2));
    const filename = body.textOrNull('filename', 300);
    const id = newId(service);
    // The import and its rows are written together, so a failure halfway leaves no import with
    // only some of its rows.
    db.transaction(() => {
      const at = localTime(service.now());
      db.run('INSERT INTO imports VALUES (?, ?, ?, ?, 0)', id, who.familyId, filename, at);
      table.forEach(({ title, isbn }, at) => {
        const { state, reason, book_id } = judge(who, isbn);
        // The values follow the order of the columns in the schema, since the insert names none.
        // Row numbers start at 1 with the first line after the head, and blank lines are not
        // counted.
        const row = [newId(service), id, at + 1, title || null, isbn || null];
        const insert = 'INSERT INTO import_rows VALUES (?, ?, ?, ?, ?, ?, ?, ?)';
        db.run(insert, ...row, state, reason, book_id);
      });
    });
    const rows = rowsOf(id);
    return { id, filename, total: rows.length, counts: countsOf(rows), rows, read_before: 0 };
  });

  const theImport = (who: Member, id: string): Import => {
    const found = db.get<Import>('SELECT * FROM imports WHERE id = ?', id);
    // An import of another family gets the same answer as one that does not exist, so an id does
    // not reveal whether it is in use.
    if (found?.family_id !== who.familyId) throw refuse('not_found', 404);
    return found;
  };

  /** What has become of a row since it was taken over. */
  const standing = (row: Row): Row => {
    const book = row.book_id ? getBook(db, row.book_id) : undefined;
    // Before the commit a lookup row has no book yet and stays as it is. Afterwards a name means
    // success, and a book without one has failed only if no search for it is under way.
    if (row.state !== 'lookup' || !book) return row;
    if (!isNameless(book)) return { ...row, state: 'shelved' };
    if (isLookedFor(service, book.id)) return row;
    return { ...row, state: 'failed', reason: 'not_found' };
  };
  const brief = (book: Book | undefined) =>
    book ? { title: book.title, cover_url: book.cover_url } : null;
  const record = (who: Member, { id }: Import): ImportRecord => {
    const rows = rowsOf(id).map(standing);
    const counts = { ...countsOf(rows), shelved: count(rows, 'shelved') };
    // A single row still being looked up keeps the whole import running.
    return {
      id,
      status: counts.lookup > 0 ? 'running' : 'done',
      source: 'xiaohuasheng',
      counts,
      rows: rows.map(({ book_id, ...row }) => ({
        ...row,
        book: brief(book_id ? getBook(db, book_id) : undefined),
        found: null,
        on_shelf_now: Boolean(book_id && onShelf(db, who.familyId, book_id)),
      })),
    };
  };

  const takeOver = (who: Member, row: Row) => {
    // Rows to check, rows already at home and failed ones are left alone.
    if (row.state !== 'match' && row.state !== 'lookup') return;
    // The row keeps the text as it stood in the table, so it has to be cleaned again before it
    // goes into a book.
    const isbn = row.isbn && cleanIsbn(row.isbn);
    const own = { family_id: who.familyId, isbn, title: PENDING_TITLE, meta_source: 'import' };
    const bookId = row.book_id ?? insertBook(service, own).id;
    shelve(service, who, bookId);
    if (!row.book_id) startLookup(service, bookId);
    const state = row.book_id ? 'shelved' : 'lookup';
    db.run('UPDATE import_rows SET state = ?, book_id = ? WHERE id = ?', state, bookId, row.id);
  };

  /** Whoever lost the answer asks again. */
  adult.post<ImportRecord>('/import/:id/commit', ({ who, param }) => {
    mustTakeStock(who);
    const found = theImport(who, param('id'));
    db.transaction(() => {
      // Taking over and setting the flag share a transaction: if one row fails, nothing is shelved
      // and the commit can be repeated as a whole.
      if (!found.committed) rowsOf(found.id).forEach((row) => takeOver(who, row));
      db.run('UPDATE imports SET committed = 1 WHERE id = ?', found.id);
    });
    return record(who, found);
  });

  adult.get<ImportRecord>('/import/:id', ({ who, param }) =>
    record(who, theImport(who, param('id'))),
  );

  adult.get<{ jobs: ImportSummary[] }>('/import', ({ who }) => {
    // Imports that were parsed but never committed do not appear. The latest one comes first.
    const all = 'SELECT * FROM imports WHERE family_id = ? AND committed = 1 ORDER BY rowid DESC';
    const jobs = db.all<Import>(all, who.familyId).map((one): ImportSummary => {
      const { id, status, created_at, counts } = record(who, one);
      return { id, status, created_at, shelved: counts.shelved, check: counts.check };
    });
    return { jobs };
  });
}
