/*
 * Takes a list of books in two steps: parsing stores a file's lines with a verdict on each and
 * shelves nothing, and committing acts on those verdicts. Both steps share the tables `imports`
 * and `import_rows`, so the commit works from the stored lines and needs no file. Lines in state
 * `check` then wait for the user's answer, while those in `lookup` are settled later by timers.
 * Progress isn't stored: each answer derives it from the states of the rows.
 */
import { type ImportPreview, type ImportRecord, type ImportSummary } from '@/api/wire/imports';

import { wasRead } from '../books/shelf';
import { countAttempts, mayAttempt, noteAttempt } from '../core/attempts';
import { type Callers, may, type Member } from '../core/callers';
import { localTime, newId, type Service } from '../core/service';
import { readTableApart } from './read-apart';
import {
  confirmRow,
  countsOf,
  insertRow,
  judge,
  rejectRow,
  type Row,
  ROWS_SCHEMA,
  SERIES,
  seriesOf,
  sourceOf,
  takeOver,
} from './rows';
import { seriesByName } from './series';
import { showRow } from './show-row';
import { MAX_BYTES, refuse } from './table';

const DAY_MS = 86_400_000;
/**
 * Committed imports go after this time too, but only the record of them: the books they shelved
 * stay.
 */
const KEPT_DAYS = 30;
/**
 * Commits that one family may make within `DAY_MS`.
 */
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

/** Bringing a shelf over from another app. */
export function importRoutes({ adult }: Callers, service: Service): void {
  const { db, now } = service;

  const mustTakeStock = (who: Member) => {
    if (!may(who, 'inventory')) throw refuse('no_perm', 403);
  };
  // When a series is expanded, the rows of its books copy its `row_no`. The `rowid` then keeps
  // them behind the series line, in the order they were added.
  const rowsOf = (id: string) =>
    db.all<Row>('SELECT * FROM import_rows WHERE import_id = ? ORDER BY row_no, rowid', id);
  // An unknown id and another family's import give the same 404, so the answer doesn't tell
  // whether the id exists.
  const theImport = (who: Member, id: string): Import => {
    const found = db.get<Import>('SELECT * FROM imports WHERE id = ?', id);
    if (found?.family_id !== who.familyId) throw refuse('not_found', 404);
    return found;
  };
  // The rows must go first, because they are found through their imports. In the other order, the
  // subquery would find nothing and the rows would stay behind.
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
    // Base64 writes three bytes as four characters, so a file of 3 MB arrives as 4 MB of text.
    // Twice the limit leaves room for that.
    const file = Buffer.from(body.text('data_b64', MAX_BYTES * 2), 'base64');
    if (!mayAttempt(service, `table:${who.familyId}`, MOST_READ_A_DAY, DAY_MS)) {
      throw refuse('too_often', 429);
    }
    // Reading is awaited before the transaction opens, so a file that is refused leaves nothing in
    // the database.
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
    // Lines whose series is complete at home are left out. If a title fits several series,
    // `series_books` below counts only the first: the user hasn't picked yet.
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
      read_before: rows.filter(
        ({ is_read, state, book_id }) =>
          is_read && state !== 'failed' && !(book_id && wasRead(db, who.familyId, book_id)),
      ).length,
    };
  });

  const record = (
    who: Member,
    { id, filename, created_at }: Import,
    find = seriesByName(db, who.familyId),
  ): ImportRecord => {
    // Read afresh on each call, so that the answer shows what a commit or a decision has just
    // changed.
    const rows = rowsOf(id);
    const counts = countsOf(rows);
    return {
      id,
      status: counts.lookup > 0 ? 'running' : 'done',
      source: sourceOf(filename),
      created_at,
      counts,
      rows: rows.map((row) => showRow(service, who.familyId, row, find)),
    };
  };

  // Lines can be in `lookup` from parsing on, so without `committed = 1` a mere preview would
  // block every commit.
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
    // This must come before the checks below: a repeated request would otherwise be refused as
    // busy while its own import is running.
    if (found.committed) return record(who, found);
    if (isRunning(who.familyId)) throw refuse('busy', 409);
    const key = `import:${who.familyId}`;
    if (countAttempts(service, key, DAY_MS) >= MOST_A_DAY) throw refuse('too_often', 429);
    // The attempt is noted only here, so commits refused above don't use up the daily number.
    return db.transaction(() => {
      noteAttempt(service, key);
      takeOver(service, who.familyId, rowsOf(found.id), seriesByName(db, who.familyId));
      db.run('UPDATE imports SET committed = 1 WHERE id = ?', found.id);
      return record(who, found);
    });
  });

  adult.post<ImportRecord>('/import/:id/rows/:row', ({ who, param, body }) => {
    mustTakeStock(who);
    const found = theImport(who, param('id'));
    // Parsing already gives lines the state `check`, so the state alone wouldn't stop an answer
    // before the commit.
    if (!found.committed) throw refuse('not_committed', 409);
    const row = rowsOf(found.id).find(({ id }) => id === param('row'));
    // Covers an unknown row as well as one that is settled already, so a second tap can't shelve
    // or reject it again.
    if (row?.state !== 'check') throw refuse('row_gone', 409);
    const [action, choice] = [body.text('action'), body.textOrNull('book_id', 300)];
    const find = seriesByName(db, who.familyId);
    return db.transaction(() => {
      if (action === 'confirm') confirmRow(service, who.familyId, row, choice, find);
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
      // An expanded series isn't counted as shelved itself, but its newly shelved books are,
      // through rows of their own.
      const { shelved, check, lookup } = countsOf(rowsOf(id));
      return { id, status: lookup > 0 ? 'running' : 'done', created_at, shelved, check };
    });
    return { jobs };
  });
}
