import { addDays, ageMonthsAt, localDateTime } from '@/lib/day';
import { listenerSet } from '@/lib/signal';
import { type SqlValue } from '@/platform/sqlite-types';

import { getDb, newId, type Sql } from './db';
import { inTransaction } from './in-transaction';
import { logsOf, logsWith, READ_SOLO, READ_TOGETHER } from './log-filters';
import { patchRow, tombstone } from './patch';
import { picksReadWith, removePlanPick } from './plan-picks';
import { currentSigner, type Signer } from './signer';

export type ReadingMode = 'together' | 'solo';

/** One reading session of one book, with the child's reaction to it. */
export interface ReadingLog {
  id: string;
  book_id: string;
  /** Null for a log of no particular child, which is listed for all of them. */
  child_id: string | null;
  user_id: string | null;
  user_name: string | null;
  read_at: string;
  /**
   * When the log was written down. Days later is too late for the streak. Null in older logs, which
   * count as written in time.
   */
  logged_at: string | null;
  /** 1: the minutes were typed in, not measured. */
  untimed: number | null;
  duration_min: number | null;
  page_no: number | null;
  mode: ReadingMode | null;
  finished: number | null;
  note: string | null;
  reaction: string | null;
  rating: number | null;
  reason_tags: string | null;
  reason_text: string | null;
  age_months: number | null;
  rev: number;
  dirty: number;
  deleted: number;
}

interface NewLogOptions {
  /** When a check-in was really made, if it is stored later. */
  logged_at?: Date | null;
  page_no?: number | null;
  mode?: ReadingMode | null;
  finished?: boolean;
  untimed?: boolean;
  /** Who logs the reading; by default, the signed-in user. */
  signer?: Signer;
}

const logged = listenerSet();

/** Calls the listener after each new log. Not for screens, because it can't be removed again. */
export const onReadingLogged = (listener: () => void): void => void logged.add(listener);

async function endPicks(bookId: string, childId: string | null, tx: Sql): Promise<void> {
  for (const id of await picksReadWith(bookId, childId, tx)) await removePlanPick(id, childId, tx);
}

export async function addReadingLog(
  bookId: string,
  childId: string | null = null,
  minutes: number | null = null,
  note: string | null = null,
  readAt: Date | null = null,
  options: NewLogOptions = {},
  tx?: Sql,
): Promise<string> {
  const id = newId();
  const at = readAt ?? new Date();
  await inTransaction(tx, async (db) => {
    const signer = options.signer ?? (await currentSigner(db));
    const child =
      childId &&
      (await db.getFirst<{ birthday: string | null }>(
        `SELECT birthday FROM children WHERE id = ?`,
        [childId],
      ));
    await db.run(
      `INSERT INTO reading_logs (id, book_id, child_id, user_id, user_name, read_at, logged_at,
         duration_min, page_no, mode, finished, untimed, note, age_months, dirty)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 1)`,
      [
        id,
        bookId,
        childId || null,
        signer.userId,
        signer.userName,
        localDateTime(at),
        localDateTime(options.logged_at ?? new Date()),
        minutes,
        options.page_no ?? null,
        options.mode ?? null,
        options.finished ? 1 : null,
        options.untimed ? 1 : null,
        note,
        child ? ageMonthsAt(child.birthday, at) : null,
      ],
    );
    await endPicks(bookId, childId, db);
  });
  logged.call();
  return id;
}

export interface LogPatch {
  /** True marks the minutes as typed in. A mark that is set once stays, whatever is passed here. */
  untimed?: boolean;
  book_id?: string;
  read_at?: string;
  duration_min?: number | null;
  page_no?: number | null;
  mode?: ReadingMode | null;
  child_id?: string | null;
  user_id?: string | null;
  user_name?: string | null;
  finished?: boolean;
}

export async function updateReadingLog(id: string, patch: LogPatch, tx?: Sql): Promise<void> {
  const { untimed, finished, read_at: readAt, book_id: bookId, ...plain } = patch;
  const fields = {
    ...plain,
    read_at: readAt,
    book_id: bookId,
    untimed: untimed ? 1 : undefined,
    finished: finished === undefined ? undefined : finished ? 1 : null,
  };
  await inTransaction(tx, async (db) => {
    if (readAt !== undefined) {
      // A log that is moved to another day counts as written down now, which may be too late for
      // the streak.
      await db.run(
        `UPDATE reading_logs SET logged_at = ? WHERE id = ? AND substr(read_at, 1, 10) <> ?`,
        [localDateTime(), id, readAt.slice(0, 10)],
      );
    }
    if (plain.page_no !== undefined) {
      // A log that reaches the last page marks the book as finished. If that page is replaced by an
      // earlier one, or taken out, the mark goes with it.
      await db.run(
        `UPDATE reading_logs SET finished = NULL WHERE id = ? AND
           (SELECT page_no >= pages AND COALESCE(?, 0) < pages FROM books WHERE books.id = book_id)`,
        [id, plain.page_no],
      );
    }
    await patchRow(db, 'reading_logs', id, fields);
    if (bookId === undefined && plain.child_id === undefined) return;
    const log = await db.getFirst<{ book_id: string; child_id: string | null }>(
      `SELECT book_id, child_id FROM reading_logs WHERE id = ?`,
      [id],
    );
    if (log) await endPicks(log.book_id, log.child_id, db);
  });
}

export async function deleteReadingLog(id: string, tx?: Sql): Promise<void> {
  await tombstone(tx ?? (await getDb()), 'reading_logs', id);
}

/** Whether a log still exists, and its reading was at `since` or later. */
export async function isReadSince(id: string, since: Date, tx?: Sql): Promise<boolean> {
  const db = tx ?? (await getDb());
  const found = await db.getFirst(
    `SELECT 1 FROM reading_logs WHERE id = ? AND deleted = 0 AND read_at >= ?`,
    [id, localDateTime(since)],
  );
  return found !== null;
}

export async function hasReadingLogOn(day: string): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 FROM reading_logs WHERE deleted = 0 AND read_at >= ? AND read_at < ? LIMIT 1`,
    [day, addDays(day, 1)],
  );
  return found !== null;
}

/** Who wrote the logs to look among: one user, or everybody but `notUserIds`. */
interface LogWriterFilter {
  userId?: string | null;
  notUserIds?: string[];
}

export async function getLatestLogIdBy(
  bookId: string,
  childId: string | null,
  { userId, notUserIds = [] }: LogWriterFilter = {},
): Promise<string | null> {
  const db = await getDb();
  const of = logsOf(childId);
  const writer = userId ? 'AND user_id = ?' : '';
  const others =
    notUserIds.length > 0
      ? 'AND (user_id IS NULL OR user_id NOT IN (SELECT value FROM json_each(?)))'
      : '';
  const params: SqlValue[] = [bookId, ...of.params];
  if (userId) params.push(userId);
  if (others) params.push(JSON.stringify(notUserIds));
  const log = await db.getFirst<{ id: string }>(
    `SELECT id FROM reading_logs INDEXED BY idx_logs_book WHERE book_id = ? AND ${of.sql} ${writer} ${others}
     ORDER BY read_at DESC, rowid DESC LIMIT 1`,
    params,
  );
  return log?.id ?? null;
}

type LogOwner = Pick<
  ReadingLog,
  'id' | 'user_id' | 'user_name' | 'read_at' | 'duration_min' | 'mode'
>;

export async function getLatestReadingLogOwner(
  bookId: string,
  childId: string | null = null,
  firstDay: string | null = null,
  lastDay: string | null = null,
): Promise<LogOwner | null> {
  const db = await getDb();
  const of = logsOf(childId);
  return db.getFirst<LogOwner>(
    `SELECT id, user_id, user_name, read_at, duration_min, mode
     FROM reading_logs INDEXED BY idx_logs_book WHERE book_id = ? AND ${of.sql} AND read_at >= ? AND substr(read_at, 1, 10) <= ? ORDER BY read_at DESC LIMIT 1`,
    [bookId, ...of.params, firstDay ?? '', lastDay ?? '9999'],
  );
}

export async function getLatestReadingLogId(
  bookId: string,
  childId: string | null = null,
  firstDay: string | null = null,
): Promise<string | null> {
  return (await getLatestReadingLogOwner(bookId, childId, firstDay))?.id ?? null;
}

export interface ListedLog extends ReadingLog {
  title: string;
  cover_url: string | null;
  book_kind: string;
  book_parent_id: string | null;
  child_name: string | null;
}

interface LogPageOptions {
  mode?: ReadingMode | 'all';
  /** The last log that is already shown. */
  before?: Pick<ReadingLog, 'read_at' | 'id'>;
  limit?: number;
}

export const LOG_PAGE_SIZE = 50;

const MODE_FILTER = { together: `AND ${READ_TOGETHER}`, solo: `AND ${READ_SOLO}`, all: '' };

/** One page of the log, newest first. */
export async function listLogsPage(
  childId: string | null,
  { mode = 'all', before, limit = LOG_PAGE_SIZE }: LogPageOptions = {},
): Promise<ListedLog[]> {
  const db = await getDb();
  const of = logsWith(childId);
  const after = before ? 'AND (read_at, id) < (?, ?)' : '';
  return db.getAll<ListedLog>(
    `SELECT l.*, b.title, COALESCE(f.cover_url, b.cover_url) AS cover_url, b.kind AS book_kind,
       b.parent_id AS book_parent_id, c.name AS child_name
     FROM (
       SELECT * FROM reading_logs INDEXED BY idx_logs_read
       WHERE ${of.sql} ${MODE_FILTER[mode]} ${after}
         AND EXISTS (SELECT 1 FROM books WHERE id = book_id)
       ORDER BY read_at DESC, id DESC LIMIT ?
     ) l
     JOIN books b ON b.id = l.book_id
     LEFT JOIN family_books f ON f.book_id = l.book_id
     LEFT JOIN children c ON c.id = l.child_id
     ORDER BY l.read_at DESC, l.id DESC`,
    [...of.params, ...(before ? [before.read_at, before.id] : []), limit],
  );
}

export async function countLogsByMode(
  childId: string | null,
): Promise<{ together: number; solo: number }> {
  const db = await getDb();
  const of = logsWith(childId);
  const counts = await db.getFirst<{ together: number; solo: number }>(
    `SELECT COUNT(*) FILTER (WHERE ${READ_TOGETHER}) AS together,
       COUNT(*) FILTER (WHERE ${READ_SOLO}) AS solo
     FROM reading_logs WHERE ${of.sql}`,
    of.params,
  );
  return counts ?? { together: 0, solo: 0 };
}

/** Counts a child's own logs of a month, given as `YYYY-MM`. */
export async function countLogsInMonth(childId: string | null, month: string): Promise<number> {
  const db = await getDb();
  const of = logsOf(childId);
  const row = await db.getFirst<{ count: number }>(
    `SELECT COUNT(*) AS count FROM reading_logs WHERE ${of.sql} AND read_at >= ? AND read_at < ?`,
    [...of.params, `${month}-01`, `${month}-32`],
  );
  return row?.count ?? 0;
}

interface ReadingRange {
  times: number;
  books: number;
  minutes: number;
}

export async function countLogsInRange(
  childId: string,
  firstDay: string,
  lastDay: string,
): Promise<ReadingRange> {
  const db = await getDb();
  const row = await db.getFirst<ReadingRange>(
    `SELECT COUNT(*) AS times, COUNT(DISTINCT book_id) AS books,
       COALESCE(SUM(duration_min), 0) AS minutes
     FROM reading_logs WHERE child_id = ? AND deleted = 0 AND read_at >= ? AND read_at < ?`,
    [childId, firstDay, addDays(lastDay, 1)],
  );
  return row ?? { times: 0, books: 0, minutes: 0 };
}

/** The logs of a book, or of a set with its volumes, newest first. */
export async function listLogsForBook(
  bookId: string,
  extraIds: string[] = [],
): Promise<(ReadingLog & { child_name: string | null })[]> {
  const db = await getDb();
  return db.getAll(
    `SELECT l.*, c.name AS child_name FROM reading_logs l LEFT JOIN children c ON c.id = l.child_id
     WHERE l.deleted = 0 AND l.book_id IN (SELECT value FROM json_each(?))
     ORDER BY l.read_at DESC, l.rowid DESC`,
    [JSON.stringify([bookId, ...extraIds])],
  );
}
