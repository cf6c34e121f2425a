import {
  type ImportPreview,
  type ImportRecord,
  type ImportRow,
  type ImportSummary,
} from '@/api/wire/imports';

import { getBook } from '../books/catalogue';
import { bookBehind, booksByIsbn, cleanIsbn } from '../books/find-book';
import { bringIn, lookUpIsbn } from '../books/identify/identify';
import { atHome, shelfRow } from '../books/shelf';
import { countAttempts, mayAttempt, noteAttempt } from '../core/attempts';
import { type Callers, may, type Member } from '../core/callers';
import { getRow, type Values, valuesOf } from '../core/rows';
import { localTime, newId, type Service } from '../core/service';
import { readTableApart } from './read-apart';
import {
  countsOf,
  insertRow,
  isHomeNow,
  judge,
  rejectRow,
  type Row,
  ROWS_SCHEMA,
  seriesOf,
  shelveRow,
  sourceOf,
  takeOver,
  takeSeries,
} from './rows';
import { type FindSeries, seriesByName } from './series';
import { MAX_BYTES, refuse } from './table';

const DAY_MS = 86_400_000;
const KEPT_DAYS = 30;
const MOST_A_DAY = 8;
/** More files may be read than imported, since some people choose the wrong one a few times. */
const MOST_READ_A_DAY = 60;

export const IMPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS imports (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  filename TEXT,
  created_at TEXT NOT NULL,
  committed INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS imports_family ON imports (family_id);
${ROWS_SCHEMA}`;

type Import = {
  id: string;
  family_id: string;
  filename: string | null;
  created_at: string;
  committed: number;
};

/** The reasons that are given for lines that may stand for several books. */
const SERIES = new Set(['series', 'series_pick', 'set']);

/** Bringing a shelf over from another app. */
export function importRoutes({ adult }: Callers, service: Service): void {
  const { db, now } = service;

  const mustTakeStock = (who: Member) => {
    if (!may(who, 'inventory')) throw refuse('no_perm', 403);
  };
  const rowsOf = (id: string) =>
    db.all<Row>('SELECT * FROM import_rows WHERE import_id = ? ORDER BY row_no, rowid', id);
  const theImport = (who: Member, id: string): Import => {
    const found = db.get<Import>('SELECT * FROM imports WHERE id = ?', id);
    if (found?.family_id !== who.familyId) throw refuse('not_found', 404);
    return found;
  };
  const forgetOld = () => {
    const before = localTime(now() - KEPT_DAYS * DAY_MS);
    const old = 'SELECT id FROM imports WHERE created_at < ?';
    db.run(`DELETE FROM import_rows WHERE import_id IN (${old})`, before);
    db.run('DELETE FROM imports WHERE created_at < ?', before);
  };

  adult.get<{ max_bytes: number }>('/import/config', () => ({ max_bytes: MAX_BYTES }));
  adult.post('/import/reject', () => {});

  adult.upload<ImportPreview>('/import/parse', async ({ who, body }) => {
    mustTakeStock(who);
    const file = Buffer.from(body.text('data_b64', MAX_BYTES * 2), 'base64');
    if (!mayAttempt(service, `table:${who.familyId}`, MOST_READ_A_DAY, DAY_MS)) {
      throw refuse('too_often', 429);
    }
    const books = await readTableApart(who.household, file);
    const filename = body.textOrNull('filename', 300);
    const id = newId(service);
    const find = seriesByName(db, who.familyId);
    db.transaction(() => {
      forgetOld();
      const made = `INSERT INTO imports (id, family_id, filename, created_at, committed)
           VALUES (?, ?, ?, ?, 0)`;
      db.run(made, id, who.familyId, filename, localTime(now()));
      const verdictOn = judge(service, who.familyId, find);
      books.forEach((book, at) =>
        insertRow(db, {
          ...verdictOn(book),
          id: newId(service),
          import_id: id,
          row_no: at + 1,
          title: book.title || null,
          isbn: book.isbn || null,
          author: book.author || null,
          is_read: Number(book.isRead),
        }),
      );
    });
    const rows = rowsOf(id);
    const series = rows.filter(({ state, reason }) => state !== 'have' && SERIES.has(reason ?? ''));
    return {
      id,
      filename,
      total: rows.length,
      counts: countsOf(rows),
      series_rows: series.length,
      series_books: series
        .map((row) => seriesOf(service, who.familyId, row, find)[0]?.members.length ?? 0)
        .reduce((sum, count) => sum + count, 0),
      rows: rows.map(({ id, state, reason, title, isbn }) => ({ id, state, reason, title, isbn })),
      read_before: rows.filter((row) => row.is_read && row.state !== 'failed').length,
    };
  });

  /** Why a book isn't on the shelf any more, and who had lent it, if anybody. */
  const awayFacts = (familyId: string, bookId: string): Partial<ImportRow> => {
    const row = shelfRow(db, familyId, bookId);
    const { away_reason, location_id }: Values = row ? valuesOf(row) : {};
    const place =
      typeof location_id === 'string' && getRow(db, familyId, 'book_locations', location_id);
    const { kind, name }: Values = place ? valuesOf(place) : {};
    return {
      away_reason: away_reason as ImportRow['away_reason'],
      lender: kind === 'lender' ? String(name) : null,
    };
  };

  const wireSeries = (familyId: string, row: Row, find: FindSeries): ImportRow['series'] =>
    seriesOf(service, familyId, row, find).map(({ id, title, members }) => ({
      series_id: id,
      title,
      members: members.map((book, at) => ({
        pos: book.volume_no ?? book.series_no ?? at + 1,
        title: book.title,
        isbn: book.isbn,
        cover_url: book.cover_url,
        home: atHome(service, familyId, book.id),
        in_library: true,
      })),
    }));

  /** What the user needs to see to decide about a line. */
  const question = (familyId: string, row: Row, find: FindSeries): Partial<ImportRow> => {
    const isbn = cleanIsbn(row.isbn ?? '');
    if (SERIES.has(row.reason ?? '')) return { series: wireSeries(familyId, row, find) };
    if (row.reason === 'found') {
      const told = lookUpIsbn(service, { isbn, printed_isbn: null })?.told;
      return { found: told ? { title: told.title, cover_url: null } : null };
    }
    if (row.reason === 'ambiguous') {
      const books = booksByIsbn(service, familyId, isbn ?? '');
      return {
        candidates: books.map(({ id, title, cover_url }) => ({ id, title, cover_url })),
      };
    }
    return row.book_id ? awayFacts(familyId, row.book_id) : {};
  };

  const wireRow = (familyId: string, row: Row, find: FindSeries): ImportRow => {
    const { id, row_no, state, reason, title, isbn, book_id, children } = row;
    const book = book_id ? getBook(db, bookBehind(service, familyId, book_id)) : undefined;
    return {
      id,
      row_no,
      state,
      reason,
      title,
      isbn,
      book: book ? { title: book.title, cover_url: book.cover_url } : null,
      found: null,
      on_shelf_now: state === 'failed' && isHomeNow(service, familyId, row),
      children: children ? JSON.parse(children) : undefined,
      ...(state === 'check' || state === 'expanded' ? question(familyId, row, find) : null),
    };
  };

  const record = (
    who: Member,
    { id, filename, created_at }: Import,
    find = seriesByName(db, who.familyId),
  ): ImportRecord => {
    const rows = rowsOf(id);
    const counts = countsOf(rows);
    return {
      id,
      status: counts.lookup > 0 ? 'running' : 'done',
      source: sourceOf(filename),
      created_at,
      counts,
      rows: rows.map((row) => wireRow(who.familyId, row, find)),
    };
  };

  const isRunning = (familyId: string) =>
    Boolean(
      db.get(
        `SELECT 1 FROM imports i JOIN import_rows r ON r.import_id = i.id
         WHERE i.family_id = ? AND i.committed = 1 AND r.state = 'lookup'`,
        familyId,
      ),
    );

  /** If the answer was lost, the phone asks again, and hears how the import goes. */
  adult.post<ImportRecord>('/import/:id/commit', ({ who, param }) => {
    mustTakeStock(who);
    const found = theImport(who, param('id'));
    if (found.committed) return record(who, found);
    if (isRunning(who.familyId)) throw refuse('busy', 409);
    const key = `import:${who.familyId}`;
    if (countAttempts(service, key, DAY_MS) >= MOST_A_DAY) throw refuse('too_often', 429);
    return db.transaction(() => {
      noteAttempt(service, key);
      takeOver(service, who.familyId, rowsOf(found.id), seriesByName(db, who.familyId));
      db.run('UPDATE imports SET committed = 1 WHERE id = ?', found.id);
      return record(who, found);
    });
  });

  const confirm = (who: Member, row: Row, choice: string | null, find: FindSeries) => {
    const { familyId } = who;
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
  };

  adult.post<ImportRecord>('/import/:id/rows/:row', ({ who, param, body }) => {
    mustTakeStock(who);
    const found = theImport(who, param('id'));
    if (!found.committed) throw refuse('not_committed', 409);
    const row = rowsOf(found.id).find(({ id }) => id === param('row'));
    if (row?.state !== 'check') throw refuse('row_gone', 409);
    const action = body.text('action');
    const find = seriesByName(db, who.familyId);
    return db.transaction(() => {
      if (action === 'confirm') confirm(who, row, body.textOrNull('book_id', 300), find);
      else if (action === 'reject') rejectRow(service, row);
      else throw refuse('bad_action');
      return record(who, found, find);
    });
  });

  adult.get<ImportRecord>('/import/:id', ({ who, param }) =>
    record(who, theImport(who, param('id'))),
  );

  adult.get<{ jobs: ImportSummary[] }>('/import', ({ who }) => {
    const all = 'SELECT * FROM imports WHERE family_id = ? AND committed = 1 ORDER BY rowid DESC';
    const jobs = db.all<Import>(all, who.familyId).map(({ id, created_at }): ImportSummary => {
      const { shelved, check, lookup } = countsOf(rowsOf(id));
      return { id, status: lookup > 0 ? 'running' : 'done', created_at, shelved, check };
    });
    return { jobs };
  });
}
