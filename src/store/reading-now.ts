import { diffDays, firstDayAhead, localDateTime, weekStartDate } from '@/lib/day';

import { getDb } from './db';
import { logsWith } from './log-filters';
import { type ReadingMode } from './reading-logs';
import { isThrough, type Progress, thisReading } from './this-reading';

/** A book counts as being read until no page has been noted for more than this many days. */
export const READING_STALE_DAYS = 45;

const PACE_DAYS = 14;

export interface BookInProgress {
  book_id: string;
  title: string;
  cover_url: string | null;
  kind: string;
  pages: number | null;
  page_no: number;
  mode: ReadingMode | null;
  last_read: string;
  days_left: number | null;
}

export interface ReadingNow {
  reading: BookInProgress[];
  last_finished: { book_id: string; title: string; days: number } | null;
  days_this_week: number;
}

/** A log that carries a page or a finish mark, with its book. */
interface PageLog extends Progress {
  book_id: string;
  title: string;
  kind: string | null;
  cover_url: string | null;
  mode: string | null;
  /** The book has left home, and wasn't read since. */
  gone: number;
}

type PagedLog = PageLog & { page_no: number };

const hasPage = (log: PageLog): log is PagedLog => log.page_no !== null;

/** Days left at the pace of the last two weeks. */
function daysLeft(first: PageLog, paged: PagedLog[], pages: number, now: string): number | null {
  const last = paged.at(-1)!;
  // A child who last read yesterday will mostly read today as well. So today isn't a day without
  // reading, but the first of those that are left.
  const until = diffDays(last.read_at, now) === 1 ? last.read_at : now;
  const since = paged.find((log) => diffDays(log.read_at, last.read_at) <= PACE_DAYS) ?? last;
  // `since` belongs to an earlier reading, and tells nothing about the pace of the present one.
  if (since.read_at < first.read_at) return null;
  const rate =
    since === last
      ? last.page_no / Math.max(1, diffDays(first.read_at, until) + 1)
      : (last.page_no - since.page_no) / Math.max(1, diffDays(since.read_at, until));
  if (rate <= 0) return null;
  return Math.max(0, Math.ceil((pages - last.page_no) / rate) - diffDays(until, now));
}

/** Finds the books that are being read and the one finished last. `logs` has the oldest first. */
export function readingOf(logs: PageLog[], now: string): Omit<ReadingNow, 'days_this_week'> {
  const byBook = new Map<string, PageLog[]>();
  for (const log of logs) {
    const own = byBook.get(log.book_id);
    if (own) own.push(log);
    else byBook.set(log.book_id, [log]);
  }

  const reading: BookInProgress[] = [];
  let finished: { first: PageLog; last: PageLog } | null = null;
  for (const [bookId, own] of byBook) {
    const first = thisReading(own)[0]!;
    const last = own.at(-1)!;
    const paged = own.filter(hasPage);
    const lastPaged = paged.at(-1);
    const pages = last.pages && last.pages > 0 ? last.pages : null;

    if (isThrough(last)) {
      if (!finished || last.read_at > finished.last.read_at) finished = { first, last };
      continue;
    }
    if (last.gone || !lastPaged || diffDays(lastPaged.read_at, now) > READING_STALE_DAYS) continue;
    const modes = own
      .map((log) => log.mode)
      .filter((mode) => mode === 'solo' || mode === 'together');
    reading.push({
      book_id: bookId,
      title: last.title,
      cover_url: last.cover_url,
      kind: last.kind ?? 'single',
      pages,
      page_no: lastPaged.page_no,
      mode: modes.at(-1) ?? null,
      last_read: lastPaged.read_at,
      days_left: pages && daysLeft(first, paged, pages, now),
    });
  }

  return {
    reading: reading.sort(
      (a, b) => Number(a.last_read < b.last_read) - Number(a.last_read > b.last_read),
    ),
    last_finished: finished && {
      book_id: finished.last.book_id,
      title: finished.last.title,
      days: Math.max(1, diffDays(finished.first.read_at, finished.last.read_at) + 1),
    },
  };
}

export async function getReadingNow(childId?: string | null): Promise<ReadingNow> {
  const db = await getDb();
  const of = logsWith(childId);
  const ahead = firstDayAhead();
  const [logs, week] = await Promise.all([
    db.getAll<PageLog>(
      `SELECT l.book_id, l.read_at, l.page_no, l.mode, l.finished, b.title, b.kind, b.pages,
         COALESCE(fb.cover_url, b.cover_url) AS cover_url, gone.id IS NOT NULL AS gone
       FROM (SELECT rowid AS at, * FROM reading_logs
             WHERE ${of.sql} AND (page_no IS NOT NULL OR finished = 1) AND read_at < ?) l
       JOIN books b ON b.id = l.book_id
       LEFT JOIN family_books fb ON fb.book_id = l.book_id AND fb.deleted = 0
       LEFT JOIN family_books gone ON gone.book_id = l.book_id AND gone.deleted = 1 AND gone.away_at >
         (SELECT MAX(read_at) FROM reading_logs WHERE book_id = gone.book_id AND ${of.sql})
       ORDER BY l.read_at, l.at`,
      [...of.params, ahead, ...of.params],
    ),
    db.getFirst<{ days: number }>(
      `SELECT COUNT(DISTINCT substr(read_at, 1, 10)) AS days FROM reading_logs
       WHERE ${of.sql} AND read_at >= ? AND read_at < ?`,
      [...of.params, weekStartDate(), ahead],
    ),
  ]);
  return { ...readingOf(logs, localDateTime()), days_this_week: week?.days ?? 0 };
}
