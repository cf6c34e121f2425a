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
  /** When the reading ended; set while its closing form is open. */
  finishedAt?: number;
  /** The child that the reading is for, as soon as that is known. */
  childId?: string | null;
  /** The log that a check-in has written already. */
  logId?: string | null;
  /** A sibling's reading of this book, not logged yet. It is restored once this one is over. */
  before?: CoreadTimer;
}

const KEY: WorkKey = 'coread_timer';
/** Nobody reads that long: somebody forgot to say that they had finished. */
export const LONGEST_MS = 3 * 60 * 60 * 1000;
/** How long a form waits. Any longer, and yesterday's would still be open at the next bedtime. */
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

/** Stores the timer. If that fails, the reading goes on, but can't be restored after a restart. */
export function keepTimer(timer: CoreadTimer): void {
  if (timer.startedAt !== null || timer.before)
    void kvSet(KEY, JSON.stringify(timer)).catch(() => {});
}

/** Forgets this book's timer; another book's timer and a sibling's reading in `before` stay. */
export async function clearTimer(bookId: string): Promise<void> {
  try {
    const text = await kvGet(KEY);
    const timer = parseJson(text) as CoreadTimer | null;
    if (text && !isOf(timer, bookId)) return;
    if (timer?.before) await kvSet(KEY, JSON.stringify(timer.before));
    else await kvDel(KEY);
  } catch {
    // A timer that is left over is overwritten by the next one.
  }
}

/**
 * Checks the start of a reading when the app comes to the front again, and when the user leaves the
 * closing form to read on. A start more than `LONGEST_MS` ago belongs to a forgotten reading and
 * becomes null; on a child's own device it becomes now, since the next reading begins by itself. A
 * start in the future, as after the clock was set back, becomes now as well.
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
