import { getMyUserId } from '@/api/family-members';
import { bookLanguage } from '@/lib/book-language';
import { localDateTime } from '@/lib/day';
import { abilityScores, type AnalyticsLog } from '@/store/analytics-logs';
import { type Book } from '@/store/books';

import { type EarnedBadge } from './badge';
import {
  computeMilestones,
  loadMilestoneInput,
  type MilestoneState,
  PENDING_LOG_ID,
} from './milestones';
import { loadSeen } from './seen-badges';
import { byReadTime } from './series';
import { isOwnLog, settledOf } from './settling';

interface PendingReading {
  /** The log that a check-in has written already. */
  logId: string | null;
  minutes: number | null;
  mode: AnalyticsLog['mode'];
  page_no: number | null;
  finished: boolean;
  userId: string | null;
  userName: string | null;
  at: Date;
}

/** A reading that is about to be written down. */
export function pendingLogFor(
  book: Book,
  { logId, minutes, mode, page_no, finished, userId, userName, at }: PendingReading,
): AnalyticsLog {
  const { insight } = book;
  return {
    id: logId ?? PENDING_LOG_ID,
    book_id: book.id,
    read_at: localDateTime(at),
    logged_at: localDateTime(),
    duration_min: minutes,
    reaction: null,
    age_months: null,
    mode,
    page_no,
    finished: finished ? 1 : null,
    user_id: userId,
    user_name: userName,
    title: book.title,
    cover_url: book.cover_url,
    author: book.author,
    kind: book.kind,
    pages: book.pages,
    parent_id: book.parent_id,
    abilities: abilityScores(insight?.abilities),
    abilities_na: insight?.abilities.length === 0,
    genres: insight?.genres ?? null,
    themes: [],
    themes_en: [],
    language: bookLanguage(book),
    listen_age: insight?.listen_age ?? null,
  };
}

/** The logs as they will be. A check-in's log only learns how far the book was read. */
function withPending(logs: AnalyticsLog[], pending: AnalyticsLog): AnalyticsLog[] {
  const { id, page_no, finished } = pending;
  return logs.some((log) => log.id === id)
    ? logs.map((log) => (log.id === id ? { ...log, page_no, finished } : log))
    : [...logs, pending].sort(byReadTime);
}

/**
 * The badges that the user's own readings have earned and that were not announced yet, including
 * those that the pending reading would earn.
 */
export async function pendingMilestones(
  childId: string | null,
  pending: AnalyticsLog,
): Promise<{ fresh: EarnedBadge[]; state: MilestoneState }> {
  const input = await loadMilestoneInput(childId);
  const before = computeMilestones(input);
  const state = computeMilestones({ ...input, logs: withPending(input.logs, pending) });

  const had = new Set(before.earned.map(({ id }) => id));
  const brought = new Set(state.earned.map(({ id }) => id).filter((id) => !had.has(id)));
  const [seen, userId] = await Promise.all([
    loadSeen(childId, state.earned, brought),
    getMyUserId(),
  ]);
  const settled = settledOf(childId);
  const isOwn = isOwnLog(userId);
  const fresh = state.earned.filter(
    ({ id, log }) => !seen.has(id) && !settled.has(id) && isOwn(log),
  );
  return { fresh, state };
}
