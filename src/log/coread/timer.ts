import { parseJson } from '@/lib/json';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { onLocalBookRemapped } from '@/sync';

/** The one reading that is being timed. */
interface CoreadTimer {
  bookId: string;
  /** Milliseconds since 1970. */
  startedAt: number;
}

const KEY = 'coread_timer';
/** Nobody reads that long: somebody forgot to say that they had finished. */
const LONGEST_MS = 3 * 60 * 60 * 1000;

const timed = async () => parseJson(await kvGet(KEY)) as Partial<CoreadTimer> | null;

/** When the reading of this book began, if it still goes on. */
export async function readTimer(bookId: string): Promise<number | null> {
  const { startedAt, ...of } = (await timed().catch(() => null)) ?? {};
  const isGoing =
    of.bookId === bookId &&
    typeof startedAt === 'number' &&
    Number.isFinite(startedAt) &&
    Date.now() - startedAt < LONGEST_MS;
  return isGoing ? startedAt : null;
}

/** The session goes on even if it could not be restored. */
export const keepTimer = (timer: CoreadTimer): void =>
  void kvSet(KEY, JSON.stringify(timer)).catch(() => {});

/** The timer of another book stays. */
export async function clearTimer(bookId: string): Promise<void> {
  try {
    const text = await kvGet(KEY);
    if (!text || (parseJson(text) as CoreadTimer | null)?.bookId === bookId) await kvDel(KEY);
  } catch {
    // It is overwritten by the next one.
  }
}

/** A book that was only known here gets its real id while it is being read. */
export const followTimedBook = (): (() => void) =>
  onLocalBookRemapped((pairs) => {
    const rename = async () => {
      const { bookId, startedAt } = (await timed()) ?? {};
      const now = pairs.find(({ from }) => from === bookId)?.to;
      if (now && startedAt) keepTimer({ bookId: now, startedAt });
    };
    rename().catch(() => {});
  });

const secondsSince = (startedAt: number) =>
  Math.max(0, Math.floor((Date.now() - startedAt) / 1000));

/** Whole minutes, and at least one. */
export const minutesSince = (startedAt: number | null): number =>
  startedAt === null ? 1 : Math.max(1, Math.round(secondsSince(startedAt) / 60));

export function elapsedText(startedAt: number): string {
  const seconds = secondsSince(startedAt);
  const two = (n: number) => String(n).padStart(2, '0');
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`;
}
