import { clamp } from '@/lib/clamp';
import { isRecent } from '@/lib/is-recent';
import { parseJson } from '@/lib/json';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { type WorkKey } from '@/store/reset';
import { bookIdNow } from '@/sync';

/** The one reading that is being timed. */
export interface CoreadTimer {
  bookId: string;
  /** Milliseconds since 1970; null before it begins. */
  startedAt: number | null;
  /** Set while the form about it is open. */
  finishedAt?: number;
  /** Who is read to, as soon as that is known. */
  childId?: string | null;
  /** The log that a check-in has written already. */
  logId?: string | null;
  /** A sibling's reading of this book that isn't logged yet: it is there again after this one. */
  before?: CoreadTimer;
}

const KEY: WorkKey = 'coread_timer';
/** Nobody reads that long: somebody forgot to say that they had finished. */
export const LONGEST_MS = 3 * 60 * 60 * 1000;
/** Any longer, and yesterday's form would meet the next bedtime. */
const FORM_WAITS_MS = 12 * 60 * 60 * 1000;

/** A book that was made offline may have got its real id since. */
const isOf = (timer: Partial<CoreadTimer> | null, bookId: string) =>
  bookIdNow(timer?.bookId) === bookIdNow(bookId);

const isKept = ({ startedAt, finishedAt }: CoreadTimer) =>
  finishedAt
    ? isRecent(finishedAt, FORM_WAITS_MS)
    : typeof startedAt === 'number' && isRecent(startedAt, LONGEST_MS);

/** The reading of this book, if it still goes on or waits to be logged. */
export async function readTimer(bookId: string): Promise<CoreadTimer | null> {
  let timer = parseJson(await kvGet(KEY).catch(() => null)) as CoreadTimer | null | undefined;
  while (timer && !isKept(timer)) timer = timer.before;
  return timer && isOf(timer, bookId) ? timer : null;
}

/** The session goes on even if it could not be restored. */
export function keepTimer(timer: CoreadTimer): void {
  if (timer.startedAt !== null || timer.before)
    void kvSet(KEY, JSON.stringify(timer)).catch(() => {});
}

/** The timer of another book stays. */
export async function clearTimer(bookId: string): Promise<void> {
  try {
    const text = await kvGet(KEY);
    const timer = parseJson(text) as CoreadTimer | null;
    if (text && !isOf(timer, bookId)) return;
    if (timer?.before) await kvSet(KEY, JSON.stringify(timer.before));
    else await kvDel(KEY);
  } catch {
    // It is overwritten by the next one.
  }
}

/**
 * What the reading counts from once the app is in front again, or its form was left to read on. One
 * that was forgotten is over, and a child's next one begins by itself; where the clock was set back,
 * the count goes on from now.
 */
export function startOnReturn(startedAt: number | null, isChild: boolean): number | null {
  const now = Date.now();
  if (startedAt === null || isRecent(startedAt, LONGEST_MS, now)) return startedAt;
  return isChild || startedAt > now ? now : null;
}

const secondsSince = (startedAt: number, now = Date.now()) =>
  Math.floor(clamp(now - startedAt, 0, LONGEST_MS) / 1000);

/** Whole minutes, and at least one. */
export const minutesSince = (startedAt: number | null, now?: number): number =>
  startedAt === null ? 1 : Math.max(1, Math.round(secondsSince(startedAt, now) / 60));

export function elapsedText(startedAt: number): string {
  const seconds = secondsSince(startedAt);
  const two = (n: number) => String(n).padStart(2, '0');
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`;
}
