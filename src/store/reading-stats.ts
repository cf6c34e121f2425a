import {
  addDays,
  diffDays,
  firstDayAhead,
  localDate,
  localDateTime,
  weekStartDate,
  yesterday,
} from '@/lib/day';

import { getDb } from './db';
import { logsOf, logsWith, READ_SOLO, READ_TOGETHER } from './log-filters';
import { READING_STALE_DAYS } from './reading-now';
import { isThrough, type Progress, thisReading } from './this-reading';

type Child = string | null | undefined;

/** One figure, such as a count, from a child's own logs since `from`; 0 if there are none. */
async function figure(
  what: string,
  childId: Child,
  from: string,
  until = firstDayAhead(),
): Promise<number> {
  const db = await getDb();
  const of = logsOf(childId);
  const row = await db.getFirst<{ figure: number | null }>(
    `SELECT ${what} AS figure FROM reading_logs WHERE ${of.sql} AND read_at >= ? AND read_at < ?`,
    [...of.params, from, until],
  );
  return row?.figure ?? 0;
}

const MINUTES = 'SUM(duration_min)';

export async function getWeekBookIds(childId?: Child): Promise<string[]> {
  const db = await getDb();
  const of = logsOf(childId);
  const rows = await db.getAll<{ book_id: string }>(
    `SELECT DISTINCT book_id FROM reading_logs WHERE ${of.sql} AND read_at >= ? AND read_at < ?`,
    [...of.params, weekStartDate(), firstDayAhead()],
  );
  return rows.map((row) => row.book_id);
}

export const getWeekLogCount = (childId?: Child, firstDay = weekStartDate()): Promise<number> =>
  figure('COUNT(*)', childId, firstDay);

export function getLastWeekLogCount(childId?: Child): Promise<number> {
  const monday = weekStartDate();
  return figure('COUNT(*)', childId, addDays(monday, -7), monday);
}

export const getWeekMinutes = (childId?: Child, firstDay = weekStartDate()): Promise<number> =>
  figure(MINUTES, childId, firstDay);

const LONGEST_STREAK = 400;

/** Written down on the day of the reading or the day after. Logs without `logged_at` count, too. */
const IN_TIME = `(COALESCE(logged_at, '') = ''
  OR julianday(substr(logged_at, 1, 10)) - julianday(substr(read_at, 1, 10)) <= 1)`;

/** Consecutive reading days up to today or yesterday. */
export async function getStreakDays(childId?: Child): Promise<number> {
  const db = await getDb();
  const of = logsOf(childId);
  const index = childId ? 'idx_logs_child_read' : 'idx_logs_read';
  const counted = `FROM reading_logs INDEXED BY ${index} WHERE ${of.sql} AND ${IN_TIME}`;
  // Steps back day by day through the index instead of sorting years of logs.
  const streak = await db.getFirst<{ days: number; newest: string | null }>(
    `WITH RECURSIVE streak (day) AS (
       SELECT * FROM (SELECT substr(read_at, 1, 10) ${counted} ORDER BY read_at DESC LIMIT 1)
       UNION ALL
       SELECT date(day, '-1 day') FROM streak
       WHERE EXISTS (SELECT 1 ${counted} AND read_at >= date(day, '-1 day') AND read_at < day)
       LIMIT ${LONGEST_STREAK}
     )
     SELECT COUNT(*) AS days, MAX(day) AS newest FROM streak`,
    [...of.params, ...of.params],
  );
  const newest = streak?.newest;
  return newest === localDate() || newest === yesterday() ? streak!.days : 0;
}

export interface WeekBar {
  count: number;
  /** Null if no log of the day has minutes. */
  minutes: number | null;
}

/** This week, Monday first. */
export async function getWeekBars(childId?: Child): Promise<WeekBar[]> {
  const db = await getDb();
  const of = logsOf(childId);
  const monday = weekStartDate();
  const days = await db.getAll<WeekBar & { day: string }>(
    `SELECT substr(read_at, 1, 10) AS day, COUNT(*) AS count, ${MINUTES} AS minutes
     FROM reading_logs WHERE ${of.sql} AND read_at >= ? AND read_at < MIN(?, ?) GROUP BY day`,
    [...of.params, monday, addDays(monday, 7), firstDayAhead()],
  );
  const bars = Array.from({ length: 7 }, (): WeekBar => ({ count: 0, minutes: null }));
  for (const { day, count, minutes } of days) bars[diffDays(monday, day)] = { count, minutes };
  return bars;
}

export async function getTotals(childId?: Child): Promise<{ count: number; minutes: number }> {
  const db = await getDb();
  const of = logsOf(childId);
  const totals = await db.getFirst<{ count: number; minutes: number }>(
    `SELECT COUNT(*) AS count, COALESCE(${MINUTES}, 0) AS minutes FROM reading_logs WHERE ${of.sql}`,
    of.params,
  );
  return totals ?? { count: 0, minutes: 0 };
}

export interface LogFigures {
  count: number;
  minutes: number;
  /** Readings of this month. */
  month: number;
  /** Includes the logs of no particular child, which stand in every child's list. */
  together: number;
  solo: number;
}

/** Several figures of the Log tab, from a single query. */
export async function getLogFigures(childId?: Child): Promise<LogFigures> {
  const db = await getDb();
  const of = logsWith(childId);
  const own = childId ? 'child_id IS NOT NULL' : '1';
  const figures = await db.getFirst<LogFigures>(
    `SELECT COUNT(*) FILTER (WHERE ${own}) AS count,
       COALESCE(${MINUTES} FILTER (WHERE ${own}), 0) AS minutes,
       COUNT(*) FILTER (WHERE ${own} AND substr(read_at, 1, 7) = ?) AS month,
       COUNT(*) FILTER (WHERE ${READ_TOGETHER}) AS together,
       COUNT(*) FILTER (WHERE ${READ_SOLO}) AS solo
     FROM reading_logs WHERE ${of.sql}`,
    [localDate().slice(0, 7), ...of.params],
  );
  return figures ?? { count: 0, minutes: 0, month: 0, together: 0, solo: 0 };
}

export async function getLogCountsByChild(): Promise<Map<string, number>> {
  const db = await getDb();
  const rows = await db.getAll<{ child_id: string; count: number }>(
    `SELECT child_id, COUNT(*) AS count FROM reading_logs
     WHERE deleted = 0 AND child_id IS NOT NULL GROUP BY child_id`,
  );
  return new Map(rows.map((row) => [row.child_id, row.count]));
}

interface ReadingStats {
  total_logs: number;
  books_read: number;
  last7days: number;
}

export async function getStats(childId?: Child): Promise<ReadingStats> {
  const db = await getDb();
  const of = logsOf(childId);
  const weekAgo = new Date();
  weekAgo.setDate(weekAgo.getDate() - 7);
  const stats = await db.getFirst<ReadingStats>(
    `SELECT COUNT(*) AS total_logs, COUNT(DISTINCT book_id) AS books_read,
       COUNT(*) FILTER (WHERE read_at >= ?) AS last7days
     FROM reading_logs WHERE ${of.sql}`,
    [localDateTime(weekAgo), ...of.params],
  );
  return stats ?? { total_logs: 0, books_read: 0, last7days: 0 };
}

/** How often each of these was read, and when last; a set with its volumes. */
export async function getReadStatsFor(
  bookIds: string[],
  childId?: Child,
): Promise<Map<string, { count: number; last: string }>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const of = logsOf(childId);
  const rows = await db.getAll<{ book_id: string; count: number; last: string }>(
    `WITH wanted(id) AS (SELECT value FROM json_each(?)),
       parts(whole, part) AS (SELECT id, id FROM wanted
         UNION ALL SELECT parent_id, id FROM books WHERE parent_id IN wanted)
     SELECT whole AS book_id, COUNT(*) AS count, MAX(read_at) AS last
     FROM parts JOIN reading_logs ON book_id = part WHERE ${of.sql} GROUP BY whole`,
    [JSON.stringify(bookIds), ...of.params],
  );
  return new Map(rows.map(({ book_id, ...stats }) => [book_id, stats]));
}

export async function getShelfReadCounts(childId?: Child): Promise<Map<string, number>> {
  const db = await getDb();
  const of = logsOf(childId);
  const rows = await db.getAll<{ book_id: string; count: number }>(
    `SELECT book_id, COUNT(*) AS count FROM reading_logs WHERE ${of.sql}
       AND book_id IN (SELECT book_id FROM family_books WHERE deleted = 0)
     GROUP BY book_id`,
    of.params,
  );
  return new Map(rows.map((row) => [row.book_id, row.count]));
}

export interface VolumeReadState {
  count: number;
  last: string;
  page: number | null;
  finished: boolean;
}

/** How often each book was read, and where its latest log left it; every child's logs count. */
export async function getVolumeReadState(bookIds: string[]): Promise<Map<string, VolumeReadState>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  // SQLite takes the plain columns beside MAX() from the row that holds the maximum.
  const rows = await db.getAll<
    Omit<VolumeReadState, 'finished'> & { book_id: string; finished: number | null }
  >(
    `SELECT book_id, COUNT(*) AS count, MAX(read_at) AS last, page_no AS page, finished
     FROM reading_logs WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))
     GROUP BY book_id`,
    [JSON.stringify(bookIds)],
  );
  return new Map(
    rows.map(({ book_id, ...state }) => [book_id, { ...state, finished: state.finished === 1 }]),
  );
}

export interface BookReadStats {
  count: number;
  total_min: number | null;
  last_read: string | null;
}

/** The same figures as `getBookReadStats`, from logs that are loaded already, the newest first. */
export const statsOfLogs = (
  logs: { duration_min: number | null; read_at: string }[],
): BookReadStats => ({
  count: logs.length,
  total_min: logs.some((log) => log.duration_min !== null)
    ? logs.reduce((sum, log) => sum + (log.duration_min ?? 0), 0)
    : null,
  last_read: logs[0]?.read_at ?? null,
});

/** A book's readings, or those of a set and its volumes together. */
export async function getBookReadStats(
  bookId: string,
  extraIds: string[] = [],
): Promise<BookReadStats> {
  const db = await getDb();
  const stats = await db.getFirst<BookReadStats>(
    `SELECT COUNT(*) AS count, ${MINUTES} AS total_min, MAX(read_at) AS last_read
     FROM reading_logs WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([bookId, ...extraIds])],
  );
  return stats ?? { count: 0, total_min: null, last_read: null };
}

/** Which books were read since the day, the earliest reading first. */
export async function getLogDatesByBook(
  firstDay: string,
  childId?: Child,
): Promise<{ book_id: string; read_at: string; logged_at: string | null }[]> {
  const db = await getDb();
  const of = logsOf(childId);
  return db.getAll(
    `SELECT book_id, read_at, logged_at FROM reading_logs
     WHERE ${of.sql} AND read_at >= ? AND read_at < ? ORDER BY read_at`,
    [...of.params, firstDay, firstDayAhead()],
  );
}

interface FinishedBookStats {
  started_at: string | null;
  finished_at: string | null;
  finished_this_year: number;
}

interface BookLog extends Progress {
  solo: number | null;
  /** 1 if the book was read to the child and no page was noted. */
  listened: number | null;
}

/**
 * When a book was begun and finished, the last time that it was read to its end. If the child
 * finished it alone, earlier logs with `listened` don't count as the beginning: otherwise a bedtime
 * story years ago would make it look as if the child had taken years. Nor does a log that doesn't
 * say how far the book was read, such as a scan, if the book then lay for a long time.
 */
function lastTimeRead(logs: BookLog[]): Omit<FinishedBookStats, 'finished_this_year'> {
  const end = logs.findLastIndex(({ finished }) => finished === 1);
  if (end < 0) return { started_at: logs[0]?.read_at ?? null, finished_at: null };
  const last = logs[end]!;
  const all = thisReading(logs.slice(0, end + 1));
  const pause = all.findLastIndex(
    ({ solo, page_no, read_at }, at) =>
      !solo &&
      page_no === null &&
      diffDays(read_at, (all[at + 1] ?? last).read_at) > READING_STALE_DAYS,
  );
  // On the evening when the child finished the book, a parent may have logged it, too.
  const isAlone = all.some((log) => log.solo && isThrough(log));
  const first = all.slice(pause + 1).find(({ listened }) => !isAlone || !listened) ?? last;
  return { started_at: first.read_at, finished_at: last.read_at };
}

/**
 * When a book was begun and finished, and how many books were finished in that year until then, this
 * one included.
 */
export async function getFinishedBookStats(
  bookId: string,
  childId?: Child,
): Promise<FinishedBookStats> {
  const db = await getDb();
  const of = logsWith(childId);
  const logs = await db.getAll<BookLog>(
    `SELECT read_at, finished, page_no, (SELECT pages FROM books WHERE id = book_id) AS pages,
       ${READ_SOLO} AS solo, page_no IS NULL AND ${READ_TOGETHER} AS listened
     FROM reading_logs WHERE book_id = ? AND ${of.sql} ORDER BY read_at`,
    [bookId, ...of.params],
  );
  const times = lastTimeRead(logs);
  const year = (times.finished_at ?? localDate()).slice(0, 4);
  const finished = await db.getFirst<{ books: number }>(
    `SELECT COUNT(DISTINCT book_id) AS books FROM reading_logs
     WHERE ${of.sql} AND finished = 1 AND read_at >= ? AND read_at <= ?`,
    [...of.params, year, times.finished_at ?? `${year}~`],
  );
  return { ...times, finished_this_year: finished?.books ?? 0 };
}

export interface ReadingTime {
  read_at: string;
  logged_at: string | null;
}

/** When any of these children first read each book. */
export async function getFirstReads(childIds: string[]): Promise<Map<string, ReadingTime>> {
  const db = await getDb();
  // SQLite takes the plain columns beside MIN() from the row that holds the minimum.
  const rows = await db.getAll<ReadingTime & { book_id: string }>(
    `SELECT book_id, MIN(replace(read_at, 'T', ' ')) AS read_at, logged_at FROM reading_logs
     WHERE deleted = 0 AND child_id IN (SELECT value FROM json_each(?)) GROUP BY book_id`,
    [JSON.stringify(childIds)],
  );
  return new Map(rows.map(({ book_id, ...time }) => [book_id, time]));
}
