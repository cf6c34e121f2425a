import { listenerSet } from '@/lib/signal';
import { kvGet, kvSet } from '@/store/kv';
import { type PlanDay } from '@/store/plan-days';
import { bookIdNow } from '@/sync';

/** A moment worth a poster: a plan read, the week's goal reached, or both; a book finished. */
export interface Celebration {
  kind: 'plan' | 'week' | 'both' | 'book';
  book: FinishedBook | null;
  themeText: string | null;
  childName: string | null;
  childAvatar: string | null;
  childBirthday: string | null;
  /** The days of the child's plan; empty if there is none to finish. */
  days: PlanDay[];
  weekBookIds: string[];
  planDone: number;
  planTotal: number;
  weekDone: number;
  weekTarget: number;
  weekUnit: 'times' | 'minutes';
  weekMinutes: number;
  confetti: boolean;
  /** What must not be celebrated a second time; null for a poster that somebody asked for. */
  dedupe: Moment | null;
}

export interface FinishedBook {
  book_id: string;
  title: string;
  author: string | null;
  cover_url: string | null;
  pages: number | null;
  started_at: string | null;
  finished_at: string | null;
  /** From the first reading to the last, both counted. */
  days: number;
  /** How many books had been finished in the same year by then, this one included. */
  finished_this_year: number;
}

interface Moment {
  childId: string | null;
  planId: string | null;
  /** The Monday on which the week began. */
  week: string | null;
  bookId?: string;
}

const celebrations = listenerSet<[Celebration]>();

/**
 * If no `CelebrationHost` is there to show it, the celebration is lost. The next check only brings
 * plans and weeks again.
 */
export const showCelebration = celebrations.call;
export const subscribeCelebration = celebrations.add;

export const celebratedKeys = (childId: string | null) => ({
  plan: `celebrated_plan_${childId ?? '-'}`,
  week: `celebrated_week_${childId ?? '-'}`,
  book: (bookId: string) => `celebrated_book_${childId ?? '-'}_${bookIdNow(bookId)}`,
});

/**
 * What was celebrated since the app started. A full phone can't store it. Without this map, the
 * check that follows the closing of a poster would then show the same poster again and again.
 */
const shown = new Map<string, string>();

/**
 * What was celebrated last under this key. Call the returned function right before you use its
 * result, since another poster may be shown during any wait in between.
 */
export const lastCelebrated = async (key: string): Promise<() => string | null> => {
  const stored = await kvGet(key);
  return () => shown.get(key) ?? stored;
};

export async function rememberCelebrated(key: string, value: string): Promise<void> {
  shown.set(key, value);
  await kvSet(key, value);
}

/** Notes that a celebration is on screen, so that it doesn't come again. */
export async function commitCelebration({ dedupe }: Celebration): Promise<void> {
  if (!dedupe) return;
  const { childId, planId, week, bookId } = dedupe;
  const keys = celebratedKeys(childId);
  await Promise.all([
    planId && rememberCelebrated(keys.plan, planId),
    week && rememberCelebrated(keys.week, week),
    bookId && rememberCelebrated(keys.book(bookId), '1'),
  ]);
}
