import { type Row } from '../../core/rows';
import { type Service } from '../../core/service';
import { type Book, updateBook } from '../catalogue';

/**
 * Books whose evaluation somebody has asked for, also by a scan in a shop, or at which the model has
 * failed. `asked_at` is since when somebody waits, and empty when nobody does. `failed` counts the answers
 * that couldn't be used, and `title` holds which model was asked then, and all that it was told: with
 * anything new, they count from the beginning. The question counts towards the limit of the family in
 * `payer`.
 */
export const EVALUATIONS_SCHEMA = `
CREATE TABLE IF NOT EXISTS evaluations (
  book_id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  is_asked INTEGER NOT NULL,
  payer TEXT,
  asked_at INTEGER,
  failed INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS evaluations_asked ON evaluations (is_asked, asked_at);
CREATE INDEX IF NOT EXISTS evaluations_awaited ON evaluations (asked_at) WHERE asked_at IS NOT NULL;
`;

/** Selects the rows of families that have a book, or wish for it. */
export const AT_HOME = `tab IN ('family_books', 'wishlist') AND deleted = 0`;

/**
 * The family whose limit a question counts towards: the one that the book belongs to, or else
 * any that has it.
 */
export const payerOf = ({ db }: Service, { id, family_id }: Book): string =>
  family_id ??
  db.get<Row>(`SELECT * FROM rows WHERE book_id = ? AND ${AT_HOME} LIMIT 1`, id)?.family_id ??
  '';

/** Notes that somebody has asked for the book's evaluation, and waits for it. */
export function noteAsked({ db, now }: Service, { id, title }: Book, payer: string): void {
  db.run(
    `REPLACE INTO evaluations (book_id, title, is_asked, payer, asked_at, failed)
       VALUES (?, ?, 1, ?, ?, 0)`,
    id,
    title,
    payer,
    now(),
  );
  updateBook(db, id, { ai_status: 'pending', ai_error: null });
}

/** Has the book evaluated even if nobody waits for it. Without such a note, only books at home are. */
export function noteScanned({ db }: Service, { id, title }: Book, payer: string): void {
  db.run(
    'INSERT OR IGNORE INTO evaluations (book_id, title, is_asked, payer) VALUES (?, ?, 1, ?)',
    ...[id, title, payer],
  );
}

export const isAwaited = ({ db }: Service, bookId: string): boolean =>
  Boolean(db.get('SELECT 1 FROM evaluations WHERE book_id = ? AND asked_at IS NOT NULL', bookId));

/** For how many evaluations this family waits. */
export const countAwaited = ({ db }: Service, payer: string): number =>
  db.get<{ n: number }>(
    'SELECT COUNT(*) AS n FROM evaluations WHERE asked_at IS NOT NULL AND payer = ?',
    payer,
  )!.n;

function showNoWait({ db }: Service, id: string): void {
  const pending = `SELECT 1 FROM books WHERE id = ? AND ai_status = 'pending'`;
  if (db.get(pending, id)) updateBook(db, id, { ai_status: 'none' });
}

export function stopAsking(service: Service, id: string): void {
  service.db.run('UPDATE evaluations SET is_asked = 0, asked_at = NULL WHERE book_id = ?', id);
  showNoWait(service, id);
}

/**
 * Ends the wait of everybody who has waited for `longestMs`. The book still gets its evaluation,
 * whenever it comes.
 */
export function endWaiting(service: Service, longestMs: number): void {
  const { db, now } = service;
  const late = 'UPDATE evaluations SET asked_at = NULL WHERE asked_at <= ? RETURNING book_id';
  db.transaction(() => {
    for (const { book_id: id } of db.all<{ book_id: string }>(late, now() - longestMs)) {
      showNoWait(service, id);
    }
  });
}
