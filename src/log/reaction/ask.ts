import { addDays, firstDayAhead, localDate } from '@/lib/day';
import { isRecent } from '@/lib/is-recent';
import { listenerSet } from '@/lib/signal';
import { getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { getMyReaction } from '@/store/reactions';
import { listLogsForBook } from '@/store/reading-logs';
import { getBookReadStats } from '@/store/reading-stats';
import { shownTitle } from '@/strings/shown-title';
import { bookIdNow } from '@/sync';

/** The question how a child liked what was just read. */
export interface ReactionPrompt {
  /** The answer goes onto this log. */
  logId: string;
  bookId: string;
  bookTitle: string;
  childId: string;
  childName: string | null;
  /** How often the family has read the book, this time included. */
  readCount: number;
  durationMin: number | null;
}

/** After an answer or a skip, the app asks no more about this book and child for so many days. */
export const REASK_DAYS = 180;
const DAY_MS = 86_400_000;

const skipKey = (bookId: string, childId: string | null) =>
  `reaction_skipped_${bookIdNow(bookId)}_${childId ?? '-'}`;

/**
 * Whether to ask how the child liked the book: always after the child's first reading of it, and
 * after a later one if the question was neither answered nor skipped within `REASK_DAYS`.
 */
export async function reactionDue(
  bookId: string,
  childId: string | null,
  logId: string | null = null,
): Promise<boolean> {
  if (!childId) return false;
  const [reaction, skippedAt, logs] = await Promise.all([
    getMyReaction(bookId, childId),
    kvGet(skipKey(bookId, childId)),
    listLogsForBook(bookId),
  ]);
  const isReread = logs.some((log) => log.child_id === childId && log.id !== logId);
  if (isReread) {
    const reactedAt = reaction?.read_at ?? '';
    const reacted = reactedAt >= addDays(localDate(), -REASK_DAYS) && reactedAt < firstDayAhead();
    return !reacted && !isRecent(Number(skippedAt), REASK_DAYS * DAY_MS);
  }
  await kvDel(skipKey(bookId, childId));
  return true;
}

export const skipReaction = (bookId: string, childId: string | null): Promise<void> =>
  kvSet(skipKey(bookId, childId), String(Date.now()));

const prompts = listenerSet<[ReactionPrompt]>();
export const subscribeReaction = prompts.add;

/** Call it after a reading was logged. If it is time, the app asks how the child liked the book. */
export async function checkReaction(
  logId: string,
  bookId: string,
  childId: string | null,
  durationMin: number | null = null,
): Promise<void> {
  if (!childId || !(await reactionDue(bookId, childId, logId))) return;
  const [book, children, stats] = await Promise.all([
    getBook(bookId),
    listChildren(),
    getBookReadStats(bookId),
  ]);
  if (!book) return;
  prompts.call({
    logId,
    bookId,
    bookTitle: shownTitle(book),
    childId,
    childName: children.find(({ id }) => id === childId)?.name ?? null,
    readCount: stats.count,
    durationMin,
  });
}
