import { parseJson } from '@/lib/json';

import { getDb, type Sql } from './db';
import { logsOf } from './log-filters';
import { patchRow, trimmedOrNull } from './patch';
import { type ReadingLog } from './reading-logs';

export const REACTIONS = ['loved', 'neutral', 'not_interested'] as const;
export type Reaction = (typeof REACTIONS)[number];

/** What a child thought of a reading; it is kept on the log of that reading. */
export interface ReadingFeedback {
  reaction: Reaction | null;
  rating: number | null;
  reason_tags: string[];
  reason_text: string | null;
  read_at: string;
}

export interface ReactionLog extends ReadingFeedback {
  id: string;
  user_id: string | null;
  user_name: string | null;
}

/** Writes the fields that are there; null takes an answer back. */
export async function saveReadingFeedback(
  logId: string,
  feedback: Partial<Omit<ReadingFeedback, 'reason_tags' | 'read_at'>> & {
    reason_tags?: string[] | null;
  },
  tx?: Sql,
): Promise<void> {
  const { reaction, rating, reason_tags: tags, reason_text: text } = feedback;
  await patchRow(tx ?? (await getDb()), 'reading_logs', logId, {
    reaction,
    rating,
    reason_tags: tags === undefined ? undefined : tags?.length ? JSON.stringify(tags) : null,
    reason_text: text === undefined ? undefined : trimmedOrNull(text),
  });
}

type ReactionRow = Omit<ReactionLog, 'reason_tags'> & { reason_tags: string | null };

function toReactionLog(row: ReactionRow): ReactionLog {
  const tags = parseJson(row.reason_tags);
  return { ...row, reason_tags: Array.isArray(tags) ? tags : [] };
}

/** What was said of a reading, even if only a reason without a reaction; null if nothing was. */
export const answerOf = (log: ReadingLog): ReactionLog | null =>
  (log.reaction ?? log.reason_tags ?? log.reason_text) === null
    ? null
    : toReactionLog(log as ReactionRow);

/** Of these logs, the ones with a reaction; if `childId` is null, everybody's. */
export const reactionsIn = (logs: ReadingLog[], childId: string | null): ReactionLog[] =>
  logs
    .filter((log) => log.reaction !== null && (!childId || log.child_id === childId))
    .map((log) => toReactionLog(log as ReactionRow));

/** The logs that carry a reaction, newest first. */
export async function listReactionLogs(
  bookId: string,
  childId: string | null,
  limit = -1,
): Promise<ReactionLog[]> {
  const db = await getDb();
  const of = logsOf(childId);
  const rows = await db.getAll<ReactionRow>(
    `SELECT id, user_id, user_name, read_at, reaction, rating, reason_tags, reason_text
     FROM reading_logs INDEXED BY idx_logs_book WHERE book_id = ? AND ${of.sql} AND reaction IS NOT NULL
     ORDER BY read_at DESC, rowid DESC LIMIT ?`,
    [bookId, ...of.params, limit],
  );
  return rows.map(toReactionLog);
}

export async function getMyReaction(
  bookId: string,
  childId: string | null,
): Promise<ReadingFeedback | null> {
  return (await listReactionLogs(bookId, childId, 1))[0] ?? null;
}
